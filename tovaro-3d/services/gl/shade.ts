/** Objects on this layer are only seen by the sun: they cast shadows, and are not drawn. */
export const SHADE = 1;
