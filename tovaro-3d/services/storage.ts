/**
 * The device's memory for small texts. It may be full, switched off or emptied at any time: whoever keeps something
 * there can do without it.
 */

export function recall(key: string): string | null {
  try {
    return localStorage.getItem(key);
  } catch {
    return null;
  }
}

export function remember(key: string, value: string): void {
  try {
    localStorage.setItem(key, value);
  } catch {
    // Full, or not allowed.
  }
}

/** Forgets every text whose key begins like this, except some. */
export function forgetOthers(prefix: string, kept: readonly string[]): void {
  try {
    for (const key of Object.keys(localStorage))
      if (key.startsWith(prefix) && !kept.includes(key)) localStorage.removeItem(key);
  } catch {
    // There is nothing to forget.
  }
}
