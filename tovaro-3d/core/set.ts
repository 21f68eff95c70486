/** Gives a record some of its fields anew; the compiler knows their names and types. */
export function set<T extends object>(to: T, some: Partial<NoInfer<T>>): T {
  return Object.assign(to, some);
}
