/*
 * Measures registering many injectables, injecting a singleton that exists, and keeping a reactive
 * list up to date. Each benchmark uses containers of its own, while the token and the helper that
 * makes its contributions are shared. The last one also counts computations and throws when the
 * number is off.
 */
import { autorun, runInAction } from "mobx";
import { test } from "vitest";
import { createContainer } from "./container.ts";
import { getFeature } from "./features/feature.ts";
import { registerFeature } from "./features/register-feature.ts";
import { getInjectable } from "./injectable.ts";
import { getInjectionToken } from "./injection-token.ts";
import { computedInjectManyInjectionToken } from "./reactive/computed-inject-many.ts";
import { registerMobX } from "./reactive/register-mobx.ts";

const itemToken = getInjectionToken<number>({ id: "item" });

/**
 * Sets that go into the same container need different prefixes, or their ids would clash.
 */
const getItems = (count: number, prefix = "item") =>
  Array.from({ length: count }, (_, index) =>
    getInjectable({
      id: `${prefix}-${index}`,
      injectionToken: itemToken,
      instantiate: () => index,
    }),
  );

test("3,000 injectables in 300 features: at most 50 ms", async ({ bench }) => {
  const features = Array.from({ length: 300 }, (_, index) => {
    const items = getItems(10);

    return getFeature({ id: `feature-${index}`, register: (di) => di.register(...items) });
  });

  // The container is created within the measured function, so each run registers into an empty
  // one. The features are built beforehand and not measured.
  await bench("register", () => registerFeature(createContainer("bench"), ...features)).run();
});

test("a singleton that exists: at most 10 times a Map look-up", async ({ bench }) => {
  const times = 10_000;
  const di = createContainer("bench");
  const items = getItems(1_000);
  const map = new Map(items.map((item) => [item, item.id]));
  di.register(...items);
  const [item] = items as [(typeof items)[0]];
  // Both loops assign it and the test returns it, so their look-ups have a visible result.
  let found: unknown;

  await bench.compare(
    bench("inject 10,000 times", () => {
      for (let time = 0; time < times; time++) {
        found = di.inject(item);
      }
    }),
    bench("look up in a Map 10,000 times", () => {
      for (let time = 0; time < times; time++) {
        found = map.get(item);
      }
    }),
  );

  return found;
});

test("1,000 contributions follow 100 registrations in one action", async ({ bench }) => {
  const di = createContainer("bench");
  registerMobX(di);
  di.register(...getItems(1_000));
  const added = getItems(100, "added");
  const items = di.inject(computedInjectManyInjectionToken)(itemToken);
  let computations = 0;
  // Observes the list, so that changes recompute it. It runs once at once, which is why the
  // benchmark compares with a count taken before.
  autorun(() => {
    items.get();
    computations++;
  });

  await bench("register and deregister 100", () => {
    const before = computations;
    // The action batches 100 registrations into one computation. Deregistering adds the second and
    // restores the state for the next run.
    runInAction(() => di.register(...added));
    runInAction(() => di.deregister(...added));

    if (computations !== before + 2) {
      throw new Error(`Computed ${computations - before} times instead of twice`);
    }
  }).run();
});
