import { KubeObject } from "#kube/api/kube-object.ts";

const prepared = new WeakSet<object>();

/** Thousands of objects would each hold dozens of functions, so a method is bound when it is read. */
const bindMethodsOnceRead = (prototype: object, owner: object) => {
  for (const [name, { value }] of Object.entries(Object.getOwnPropertyDescriptors(owner))) {
    if (name !== "constructor" && typeof value === "function") {
      Object.defineProperty(prototype, name, {
        configurable: true,
        get() {
          return value.bind(this);
        },
      });
    }
  }
};

/** An object whose methods can be handed out by themselves: `applications.map(({ getProject }) => getProject())` */
export class KubeObjectWithHandedOutMethods<
  Spec extends object = Record<string, unknown>,
  Status extends object = Record<string, unknown>,
> extends KubeObject<Spec, Status> {
  constructor(document: unknown) {
    super(document);

    for (
      let prototype = Object.getPrototypeOf(this);
      prototype !== KubeObject.prototype && !prepared.has(prototype);
      prototype = Object.getPrototypeOf(prototype)
    ) {
      bindMethodsOnceRead(prototype, prototype);
      prepared.add(prototype);
    }
  }
}

bindMethodsOnceRead(KubeObjectWithHandedOutMethods.prototype, KubeObject.prototype);
