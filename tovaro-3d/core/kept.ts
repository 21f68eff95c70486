/** A cache whose keys come from outside: beyond its limit, what was asked for longest ago goes. */

export class Kept<T> {
  private readonly values = new Map<string, T>();

  constructor(
    private readonly limit: number,
    private readonly letGo?: (value: T) => void,
  ) {}

  /** What was made for this key, or made now. */
  get(key: string, make: () => T): T {
    const value = this.values.get(key) ?? make();
    this.values.delete(key);
    this.values.set(key, value);
    if (this.values.size > this.limit) {
      const [oldest, old] = this.values.entries().next().value!;
      this.values.delete(oldest);
      this.letGo?.(old);
    }
    return value;
  }

  has(key: string): boolean {
    return this.values.has(key);
  }

  clear(): void {
    const all = [...this.values.values()];
    this.values.clear();
    for (const value of all) this.letGo?.(value);
  }
}
