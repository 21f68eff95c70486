/** A colour in a lighter or darker tone, so that boards, bricks and tiles are not all alike. */
export function shaded(colour: number, share: number): number {
  const channel = (shift: number) => Math.round(Math.min(255, ((colour >> shift) & 255) * share)) << shift;
  return channel(16) | channel(8) | channel(0);
}
