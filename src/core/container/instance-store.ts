import { type CompositeKey, CompositeMap, keyBeginsWith } from "./composite-map.ts";
import { LruCompositeMap } from "./lru-composite-map.ts";

/** Wrapped, since an instance may be anything, nothing included. */
type Kept = { readonly instance: unknown };

/** Keeps the instances of one injectable, each under its key: a singleton's is empty. */
export class InstanceStore {
  readonly #maximum: number;
  readonly #onEvict: (instance: unknown) => void;
  // Most injectables have one instance, and need no map for it.
  #only: Kept | undefined;
  #byKey: CompositeMap<Kept> | LruCompositeMap<Kept> | undefined;

  constructor(maximum: number, onEvict: (instance: unknown) => void) {
    this.#maximum = maximum;
    this.#onEvict = onEvict;
  }

  get(key: CompositeKey): Kept | undefined {
    return key.length === 0 ? this.#only : this.#byKey?.get(key);
  }

  set(key: CompositeKey, instance: unknown): void {
    if (key.length === 0) {
      this.#only = { instance };
    } else {
      this.#byKey ??=
        this.#maximum > 0
          ? new LruCompositeMap<Kept>(this.#maximum, {
              onEvict: ({ instance }) => this.#onEvict(instance),
            })
          : new CompositeMap<Kept>();
      this.#byKey.set(key, { instance });
    }
  }

  /** The instances whose key begins with the prefix. Others kept under objects can't be listed. */
  list(prefix: CompositeKey = []): readonly unknown[] {
    const named = this.get(prefix);
    const instances = named ? [named.instance] : [];

    for (const [key, { instance }] of this.#byKey?.entries() ?? []) {
      if (key.length > prefix.length && keyBeginsWith(key, prefix)) {
        instances.push(instance);
      }
    }

    return instances;
  }

  delete(prefix: CompositeKey = []): void {
    if (prefix.length === 0) {
      this.#only = undefined;
      this.#byKey = undefined;
    } else {
      this.#byKey?.deleteByPrefix(prefix);
    }
  }
}
