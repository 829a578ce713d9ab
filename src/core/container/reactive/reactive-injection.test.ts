/*
 * Exercises the reactive injections against a real container with MobX registered. Most tests push
 * what an autorun reads into an array, so the array records each run and not just the last state.
 * The others read the computed value directly, outside any reaction.
 */
import { autorun, observable, runInAction } from "mobx";
import { beforeEach, expect, it, vi } from "vitest";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { createContainer } from "../container.ts";
import type { Container } from "../di.ts";
import { getInjectable, lifecycleEnum } from "../injectable.ts";
import { getInjectionToken, getInjectionToken2 } from "../injection-token.ts";
import { computedInjectManyInjectionToken } from "./computed-inject-many.ts";
import {
  computedInjectManySettledFeature,
  computedInjectManySettledInjectionToken,
} from "./computed-inject-many-settled.ts";
import {
  computedInjectMaybe2InjectionToken,
  computedInjectMaybeInjectionToken,
} from "./computed-inject-maybe.ts";
import { registerMobX } from "./register-mobx.ts";

const nameToken = getInjectionToken<string>({ id: "name" });
/**
 * The instance equals the id, so the expected lists show which injectables were found.
 */
const getName = (id: string, injectionToken = nameToken) =>
  getInjectable({ id, injectionToken, instantiate: () => id });

let di: Container;

beforeEach(() => {
  di = createContainer("test");
  registerMobX(di);
  // The second call must return early, as the registry throws when the same injectable is
  // registered twice.
  registerMobX(di);
});

it("follows registrations on a token and on those specialised from it", () => {
  const all: string[][] = [];
  const special: string[][] = [];
  const computedInjectMany = di.inject(computedInjectManyInjectionToken);
  // An autorun runs once at creation, which accounts for the empty array at the start of each
  // record.
  autorun(() => all.push(computedInjectMany(nameToken).get()));
  autorun(() => special.push(computedInjectMany(nameToken.for("x")).get()));

  const b = getName("b", nameToken.for("x"));
  di.register(getName("a"));
  di.register(b);
  di.deregister(b);

  expect(all).toEqual([[], ["a"], ["a", "b"], ["a"]]);
  // Registering "a" leaves no entry here, since a registration tells its own token and those it
  // was specialised from, never the more specific ones. Hence three entries against four above.
  expect(special).toEqual([[], ["b"], []]);
});

it("has from the start what its contributions register themselves", () => {
  const outer = getInjectable({
    id: "outer",
    injectionToken: nameToken,
    instantiate: (scope) => {
      // This registration happens while the list is being computed, as "outer" is first
      // instantiated by the read in the autorun.
      scope.register(getName("inner"));

      return "outer";
    },
  });
  di.register(outer);
  const seen: string[][] = [];

  autorun(() => seen.push(di.inject(computedInjectManyInjectionToken)(nameToken).get()));

  // A single entry with both shows that the reaction never saw "outer" alone.
  expect(seen).toEqual([["outer", "inner"]]);
});

it("follows many registrations in one action with one computation", () => {
  const seen: number[] = [];
  autorun(() => seen.push(di.inject(computedInjectManyInjectionToken)(nameToken).get().length));

  // The action holds reactions back until it ends. Without it the autorun would run after each
  // registration, leaving 101 entries and not 2.
  runInAction(() => {
    for (let index = 0; index < 100; index++) {
      di.register(getName(`name-${index}`));
    }
  });

  expect(seen).toEqual([0, 100]);
});

it("follows what instances are made of that are never kept", () => {
  const weather = observable.box("rain");
  di.register(
    getInjectable({
      id: "weather",
      injectionToken: nameToken,
      lifecycle: lifecycleEnum.transient,
      // The box is read while the list is computed, so it becomes a dependency of the list like
      // the registrations are.
      instantiate: () => weather.get(),
    }),
  );
  const seen: string[][] = [];
  autorun(() => seen.push(di.inject(computedInjectManyInjectionToken)(nameToken).get()));

  // Nothing is registered here: the change of the box alone makes the list and its transient
  // instance anew.
  runInAction(() => weather.set("sun"));

  expect(seen).toEqual([["rain"], ["sun"]]);
});

it("gives one contribution at most", () => {
  // The same computed value is read throughout. No reaction observes it, so each `get` works from
  // the current registrations.
  const maybe = di.inject(computedInjectMaybeInjectionToken)(nameToken);
  const second = getName("second");

  expect(maybe.get()).toBeUndefined();
  di.register(getName("first"), second);
  expect(() => maybe.get()).toThrow(
    'Tried to computedInjectMaybe "name", but more than one contribution was encountered: "first", "second"',
  );
  di.deregister(second);
  expect(maybe.get()).toBe("first");

  const one = getInjectionToken2<() => string>({ id: "one", cardinality: "one" })();
  // It throws as soon as the token is given, with nothing registered on it and no arguments
  // passed.
  expect(() => di.inject2(computedInjectMaybe2InjectionToken)(one)).toThrow(
    'Tried to computedInjectMaybe "one", but its cardinality is "one" instead of "zero-or-one".',
  );
});

it("shows what is asynchronous once it is there", async () => {
  const asyncToken = getInjectionToken<string | Promise<string>>({ id: "async" });
  const good = Promise.withResolvers<string>();
  const bad = Promise.withResolvers<string>();
  // Each injectable gives the very promise it was handed, so the test decides when it settles.
  const get = (id: string, instance: string | Promise<string>) =>
    getInjectable({ id, injectionToken: asyncToken, instantiate: () => instance });
  registerFeature(di, computedInjectManySettledFeature);
  di.register(get("plain", "plain"), get("good", good.promise));

  const settled = di.inject(computedInjectManySettledInjectionToken)(asyncToken);
  expect(settled.get()).toEqual(["plain"]);

  good.resolve("late");
  // The box is filled in a promise callback some time after `resolve`, so the value has to be
  // waited for.
  await expect.poll(() => settled.get()).toEqual(["plain", "late"]);

  di.register(get("bad", bad.promise));
  // This read attaches the handler to the promise before it is rejected, so the rejection is not
  // reported as unhandled.
  settled.get();
  bad.reject(new Error("broken"));
  await vi.waitFor(() => expect(() => settled.get()).toThrow("broken"));
});
