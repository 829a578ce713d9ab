import { beforeEach, describe, expect, expectTypeOf, it } from "vitest";
import { getInjectableBunch, type Registrable } from "./bunch.ts";
import { createContainer } from "./container.ts";
import type { Container } from "./di.ts";
import {
  instancePurgeCallbackToken,
  instantiationDecoratorToken,
  registrationCallbackToken,
  registrationDecoratorToken,
} from "./extension-tokens.ts";
import {
  getInjectable,
  getInjectable2,
  getKeyedSingletonCompositeKey,
  getKeyedSingletonLifecycle,
  lifecycleEnum,
  make,
} from "./injectable.ts";
import { getInjectionToken, getInjectionToken2 } from "./injection-token.ts";

type Item = { readonly label: string };

const itemToken = getInjectionToken<Item>({ id: "item" });
const getItem = (id: string, token = itemToken) =>
  getInjectable({ id, injectionToken: token, instantiate: () => ({ label: id }) });

/** Registers the given injectables in a scope of its own. */
const getScope = (id: string, injectables: readonly Registrable[]) =>
  getInjectable({ id, instantiate: (di) => di.register(...injectables) });

let di: Container;

beforeEach(() => {
  di = createContainer("test");
});

const registerScope = (id: string, ...injectables: readonly Registrable[]) => {
  const injectable = getScope(id, injectables);
  di.register(injectable);
  di.inject(injectable);

  return injectable;
};

describe("injecting", () => {
  it("keeps instances as their lifecycle says", () => {
    const singleton = make("singleton", () => ({}));
    const transient = getInjectable({
      id: "transient",
      lifecycle: lifecycleEnum.transient,
      instantiate: () => ({}),
    });
    const perCluster = getInjectable({
      id: "per-cluster",
      lifecycle: getKeyedSingletonLifecycle<string>(),
      instantiate: (_di, clusterId: string) => ({ clusterId }),
    });
    const second = getInjectable2({
      id: "second",
      instantiate: () => (first: string, other: number) => ({ first, other }),
    });

    di.register(singleton, transient, perCluster, second);

    expect(di.inject(singleton)).toBe(di.inject(singleton));
    expect(di.inject(transient)).not.toBe(di.inject(transient));
    expect(di.inject(perCluster, "a")).toBe(di.inject(perCluster, "a"));
    expect(di.inject(perCluster, "a")).not.toBe(di.inject(perCluster, "b"));
    expect(di.inject(second, "a", 1)).toBe(di.inject2(second)("a", 1));
    expect(di.inject(second, "a", 1)).not.toBe(di.inject(second, "a", 2));
    expect(di.getNumberOfInstances()).toEqual({ singleton: 1, "per-cluster": 2, second: 2 });
  });

  it("gives all contributions to a token and to those specialised from it, in order", () => {
    di.register(getItem("a"), getItem("b", itemToken.for("x")), getItem("c"));

    expect(di.injectMany(itemToken)).toEqual([{ label: "a" }, { label: "b" }, { label: "c" }]);
    expect(di.injectManyWithMeta(itemToken.for("x"))).toEqual([
      { instance: { label: "b" }, meta: { id: "b" } },
    ]);
    expect(di.injectMany(itemToken.for("y"))).toEqual([]);
  });

  it("takes equal specifiers for one", () => {
    expect(itemToken.for("a")).toBe(itemToken.for("a"));
    expect(itemToken.for(["a", "b"])).toBe(itemToken.for(["a", "b"]));
    expect(itemToken.for([])).toBe(itemToken.for([]));
    expect(itemToken.for(["a"])).not.toBe(itemToken.for("a"));
  });

  it("lets a failed instantiation be tried again", () => {
    let hasFailed = false;
    const flaky = make("flaky", () => {
      if (!hasFailed) {
        hasFailed = true;
        throw new Error("not yet");
      }

      return "there";
    });
    di.register(flaky);

    expect(() => di.inject(flaky)).toThrow("not yet");
    expect(di.inject(flaky)).toBe("there");
  });

  it("keeps side effects out until they are permitted or overridden", () => {
    const disk = getInjectable({ id: "disk", causesSideEffects: true, instantiate: () => "disk" });
    di.register(disk);

    expect(() => di.inject(disk)).toThrow('Tried to inject "disk", which causes side effects');

    di.override(disk, () => "substitute");
    expect(di.inject(disk)).toBe("substitute");

    const other = createContainer("other");
    other.register(disk);
    other.permitSideEffects(disk);
    expect(other.inject(disk)).toBe("disk");
  });

  it("says what is wrong", () => {
    const a = make("a", (d): string => d.inject(b));
    const b = make("b", (d): string => d.inject(a));
    const c = make("c", (d) => d.inject(itemToken));
    const undeclared = getInjectable2({
      id: "undeclared",
      instantiate: (d) => () => d.inject(itemToken as never),
    });
    const abstractToken = getInjectionToken<Item>({ id: "abstract", abstract: true });
    di.register(a, b, c, undeclared);

    expect(() => di.inject(a)).toThrow('Tried to inject "a" in a cycle: "a" -> "b" -> "a".');
    expect(() => di.inject(c)).toThrow(
      'Tried to inject "item" into "c", but nothing is registered for it.',
    );
    expect(() => di.inject(undeclared)).toThrow(
      'Tried to inject "item" into "undeclared", but "undeclared" does not declare it in its consumptions.',
    );
    expect(() => di.inject(abstractToken)).toThrow(
      'Tried to inject "abstract", but it is abstract',
    );

    di.register(getItem("x"), getItem("y"));
    expect(() => di.inject(itemToken)).toThrow(
      'Tried to inject "item", but there is more than one registration for it: "x", "y".',
    );
  });
});

describe("registering", () => {
  it("puts what an injectable registers into its scope, and takes it out with it", () => {
    const inA = getItem("x");
    const scopeA = registerScope("a", inA);
    registerScope("b", getItem("x"));

    expect(di.injectManyWithMeta(itemToken).map(({ meta }) => meta.id)).toEqual(["a:x", "b:x"]);
    expect(di.registeredInScopeOf(scopeA, inA)).toBe(true);

    di.deregister(scopeA);
    expect(di.injectManyWithMeta(itemToken).map(({ meta }) => meta.id)).toEqual(["b:x"]);
    expect(di.registeredInScopeOf(scopeA, itemToken)).toBe(false);
  });

  it("finds a token that depends on the scope", () => {
    registerScope(
      "feature",
      getInjectable({
        id: "x",
        injectionToken: ({ scopeIds }) => itemToken.for(scopeIds),
        instantiate: () => ({ label: "x" }),
      }),
    );

    expect(di.inject(itemToken.for(["feature"]))).toEqual({ label: "x" });
  });

  it("refuses what does not fit, and leaves no trace of it", () => {
    const one = getInjectionToken2<() => Item>({ id: "one", cardinality: "one" })();
    const getOne = (id: string, token = one) =>
      getInjectable2({ id, injectionToken: token, instantiate: () => () => ({ label: id }) });
    const abstractToken = getInjectionToken<Item>({ id: "abstract", abstract: true });
    const first = getOne("first");
    di.register(first, getOne("special", one.for("x")), getOne("other", one.for("y")));

    const cases: [() => void, string][] = [
      [
        () => di.register(getOne("second")),
        'Tried to register injectable "second" with injection token "one", but its cardinality "one" allows at most one registration and "first" is already registered.',
      ],
      [() => di.register(first), 'Tried to register same injectable multiple times: "first"'],
      [
        () => di.register(getItem("first")),
        'Tried to register multiple injectables for ID "first"',
      ],
      [
        () => di.register(getItem("concrete", abstractToken)),
        'Tried to register injectable "concrete" with injection token "abstract", but it is abstract. Use ".for(specifier)" for a concrete token.',
      ],
      [() => di.register(getItem("")), "Tried to register injectable without ID."],
      [() => di.deregister(getItem("nobody")), 'Tried to deregister "nobody"'],
    ];

    for (const [act, message] of cases) {
      expect(act).toThrow(message);
    }

    expect(di.injectMany(one)).toHaveLength(3);
    di.register(getItem("second"), getItem("concrete", abstractToken.for("x")));
  });

  it("refuses late registrations of a scope that is gone", () => {
    const late = make("late", (d) => () => d.register(getItem("x")));
    di.register(late);
    const registerLate = di.inject(late);
    di.deregister(late);

    expect(registerLate).toThrow('its scope "late" is not registered any more');
  });

  it("checks the cardinalities of what is consumed", () => {
    const one = getInjectionToken2<() => Item>({ id: "one", cardinality: "one" })();
    const consumer = getInjectable2({
      id: "consumer",
      consumptions: [one],
      instantiate: (d) => () => d.inject(one)(),
    });
    di.register(consumer);

    expect(() => di.validate()).toThrow(
      /container "test".*\n"consumer" consumes "one" with cardinality "one", but found no registration/,
    );

    di.register(
      getInjectable2({ id: "x", injectionToken: one, instantiate: () => () => ({ label: "x" }) }),
    );
    di.validate();
    expect(di.inject(consumer)).toEqual({ label: "x" });
  });
});

describe("decorators and callbacks", () => {
  it("wrap instantiation and registration, also for what is registered later in the same call", () => {
    const seen: string[] = [];
    const greet = make("greet", () => (): string => "hello");

    di.register(
      getInjectable2({
        id: "log-registrations",
        injectionToken: registrationCallbackToken,
        instantiate: () => () => (injectable) => seen.push(injectable.id),
      }),
      getInjectable2({
        id: "drop-tagged",
        injectionToken: registrationDecoratorToken.for("unwanted"),
        instantiate: () => () => () => () => {},
      }),
      getInjectable2({
        id: "shout",
        injectionToken: instantiationDecoratorToken.for(greet),
        instantiate: () => () => (instantiate) => (d) => {
          const original = instantiate(d);

          return () => `${original()}!`;
        },
      }),
      greet,
      getInjectable({ id: "dropped", tags: ["unwanted"], instantiate: () => "" }),
    );

    expect(di.inject(greet)()).toBe("hello!");
    expect(seen).toEqual(["log-registrations", "drop-tagged", "shout", "greet"]);
  });

  it("tells a purge callback that leaves together with its target", () => {
    const purged: unknown[] = [];
    const target = getInjectable2({ id: "target", instantiate: () => (name: string) => name });
    const scope = registerScope(
      "scope",
      getInjectableBunch({
        target,
        leaving: getInjectable2({
          id: "leaving",
          injectionToken: instancePurgeCallbackToken.for(target),
          instantiate:
            () =>
            () =>
            ({ instance }) =>
              purged.push(instance.toUpperCase()),
        }),
      }),
    );
    di.inject(target, "a");
    di.inject(target, "b");

    di.deregister(scope);

    expect(purged).toEqual(["A", "B"]);
  });
});

describe("purging", () => {
  const keyed = getInjectable({
    id: "keyed",
    lifecycle: lifecycleEnum.keyedSingleton({
      getInstanceKey: (_di, { cluster, name }: { cluster: string; name: string }) =>
        getKeyedSingletonCompositeKey(cluster, name),
    }),
    instantiate: () => ({}),
  });

  it("throws away the instances whose key begins with the given parts", () => {
    di.register(keyed);
    const a = di.inject(keyed, { cluster: "a", name: "x" });
    const b = di.inject(keyed, { cluster: "b", name: "x" });

    di.purge(keyed, "a");

    expect(di.inject(keyed, { cluster: "a", name: "x" })).not.toBe(a);
    expect(di.inject(keyed, { cluster: "b", name: "x" })).toBe(b);
  });

  it("tells of an instance that is kept under an object", () => {
    const purged: unknown[] = [];
    const perCluster = getInjectable2({
      id: "per-cluster",
      instantiate: () => (cluster: { readonly name: string }) => cluster.name,
    });
    di.register(
      perCluster,
      getInjectable2({
        id: "tell",
        injectionToken: instancePurgeCallbackToken.for(perCluster),
        instantiate:
          () =>
          () =>
          ({ instance }) =>
            purged.push(instance),
      }),
    );
    const cluster = { name: "a" };
    di.inject(perCluster, cluster);
    di.inject(perCluster, { name: "b" });

    di.purge(perCluster, cluster);

    expect(purged).toEqual(["a"]);
  });

  it("stays within the scope that it is asked for", () => {
    const scope = registerScope("scope", getItem("inside"));
    di.register(keyed);
    const kept = di.inject(keyed, { cluster: "a", name: "x" });

    expect(() => di.scopedPurge(scope, keyed)).toThrow(
      'Tried to purge "keyed" from "scope", but it is not within its registration context tree.',
    );
    expect(di.inject(keyed, { cluster: "a", name: "x" })).toBe(kept);
  });
});

describe("overriding", () => {
  it("puts another instance in the place of one that was not injected yet", () => {
    const name = make("name", () => "real");
    const early = getInjectable2({ id: "early", instantiate: () => (x: number) => x });
    const sum = getInjectable2({ id: "sum", instantiate: () => (a: number, b: number) => a + b });
    di.register(name, sum);
    di.override(name, () => "substitute");
    di.override(sum, (_di, a, b) => a * b);
    expect(di.inject(sum, 2, 5)).toBe(10);
    di.earlyOverride2(early, () => (x) => x * 2);
    const greeting = make("greeting", () => "hello");
    di.register(greeting, getItem("world"));
    di.override2(greeting, (d) => () => `hello ${d.inject(itemToken)().label}`);
    expect(di.inject(greeting)).toBe("hello world");

    expect(di.inject(name)).toBe("substitute");
    expect(() => di.override(name, () => "late")).toThrow(
      'Tried to override "name", but it has already been injected.',
    );

    di.purgeAllButOverrides();
    di.register(name, early);
    expect(di.inject(name)).toBe("substitute");
    expect(di.inject(early, 2)).toBe(4);

    di.purgeAllButOverrides();
    di.reset();
    di.register(name);
    expect(di.inject(name)).toBe("real");
  });
});

it("knows the exact types", () => {
  const withParameter = getInjectionToken<Item, { readonly id: string }>({ id: "x" });
  const generic = getInjectionToken2<<T>(value: T) => T[]>({ id: "y", cardinality: "one" })();
  const byParameter = getInjectable({
    id: "by-parameter",
    injectionToken: withParameter,
    instantiate: (_di, { id }) => ({ label: id.toUpperCase() }),
  });

  const infer = () => {
    expectTypeOf(di.inject(withParameter, { id: "a" })).toEqualTypeOf<Item>();
    expectTypeOf(di.inject(byParameter, { id: "a" })).toEqualTypeOf<Item>();
    expectTypeOf(di.inject2(generic)("a")).toEqualTypeOf<string[]>();

    // @ts-expect-error the parameter is missing
    di.inject(withParameter);
    // @ts-expect-error a contribution must be what its token asks for
    getInjectable({ id: "z", injectionToken: itemToken, instantiate: () => ({ name: "z" }) });

    getInjectable2({
      id: "z",
      consumptions: [generic],
      instantiate: (d) => {
        expectTypeOf(d.inject(generic)(1)).toEqualTypeOf<number[]>();
        expectTypeOf(d.inject(byParameter)({ id: "a" })).toEqualTypeOf<Item>();

        // @ts-expect-error it is not among the consumptions
        return d.inject(withParameter);
      },
    });
  };

  expectTypeOf(infer).toBeFunction();
});
