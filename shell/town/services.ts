/** What the buildings of the town offer to those who come in, by workshop or kind. */

export const SERVICES: Readonly<Record<string, readonly string[]>> = {
  hall: ['claim_plot', 'buy_plot', 'rent_apartment', 'starter', 'land_prices', 'leaderboard', 'teleport'],
  shop: ['shop_buy', 'shop_sell'],
  teahouse: ['chat', 'rest', 'orders'],
  smelter: ['craft', 'repair'],
  carpentry: ['craft', 'repair'],
  weaving: ['craft', 'repair'],
  kiln: ['craft', 'repair'],
  kitchen: ['craft', 'repair'],
  school: ['learn'],
  clinic: ['heal', 'medicine'],
  post_office: ['inbox', 'mail', 'locker'],
};
