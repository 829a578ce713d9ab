// biome-ignore-all lint/complexity/noThisInStatic: "this" is the subclass, each of which has its instance

const instances = new WeakMap<object, unknown>();

let classUnderCreation: string | undefined;

type SingletonClass<Instance, Arguments extends readonly unknown[]> = (new (
  ...args: Arguments
) => Instance) & { readonly name: string };

/**
 * The base of classes that must have one instance:
 *
 *     class ClusterRegistry extends Singleton { … }
 *     const registry = ClusterRegistry.createInstance();
 */
export class Singleton {
  constructor() {
    if (classUnderCreation === undefined) {
      throw new TypeError("A singleton class must be created by createInstance()");
    }
  }

  /** Creates the instance the first time. Later arguments make no difference. */
  static createInstance<Instance, Arguments extends readonly unknown[]>(
    this: SingletonClass<Instance, Arguments>,
    ...args: Arguments
  ): Instance {
    if (!instances.has(this)) {
      if (classUnderCreation !== undefined) {
        throw new TypeError(
          `Cannot create a second singleton (${this.name}) while creating a first (${classUnderCreation})`,
        );
      }

      classUnderCreation = this.name;

      try {
        instances.set(this, new this(...args));
      } finally {
        classUnderCreation = undefined;
      }
    }

    return instances.get(this) as Instance;
  }

  static getInstance<Instance>(this: SingletonClass<Instance, never>, strict?: true): Instance;
  static getInstance<Instance>(
    this: SingletonClass<Instance, never>,
    strict: boolean,
  ): Instance | undefined;
  static getInstance<Instance>(this: SingletonClass<Instance, never>, strict = true) {
    if (strict && !instances.has(this)) {
      throw new TypeError(`instance of ${this.name} is not created`);
    }

    return instances.get(this) as Instance | undefined;
  }

  static resetInstance(): void {
    instances.delete(this);
  }
}
