/*
 * Registers and takes back features in a fresh container and reads the outcome through
 * `nameToken`: an injectable that is in the container shows up in `names()`, and one that left
 * does not. Flags are MobX boxes that the tests keep hold of and change within `runInAction`. The
 * reactions that follow them run when the outermost action ends, so `names()` on the next line
 * already sees the result. Observer trees and a spy on `console.error` show what names cannot: a
 * reaction left behind, or an error thrown inside one.
 */
import { getObserverTree, observable, runInAction } from "mobx";
import { beforeEach, expect, it, vi } from "vitest";
import type { Injectable } from "../alias.ts";
import { createContainer } from "../container.ts";
import type { Container, Di2 } from "../di.ts";
import { instancePurgeCallbackToken } from "../extension-tokens.ts";
import { getInjectable, getInjectable2 } from "../injectable.ts";
import { getInjectionToken } from "../injection-token.ts";
import {
  type Feature,
  featureFlagInjectionToken,
  featureRegistrationFailureInjectionToken,
  getFeature,
  registerInjectablesFromModules,
} from "./feature.ts";
import {
  asAntiFeatureFlagged,
  asFeatureFlagged,
  overrideForUnitTestingTag,
  preventRegistrationOfNonProductionOverrides,
} from "./feature-flagged.ts";
import { deregisterFeature, registerFeature } from "./register-feature.ts";

const nameToken = getInjectionToken<string>({ id: "name" });

/**
 * `names()` reads this variable at the time of the call, so a test may put another container in
 * its place.
 */
let di: Container;
let events: string[];

// Substitutes are shut out before a feature is registered. Otherwise `prepare` would bring in the
// override of `registerShouldHappenInjectable`, and flagged injectables would stop following their
// flags.
beforeEach(() => {
  di = createContainer("test");
  preventRegistrationOfNonProductionOverrides(di);
  events = [];
});

/**
 * Each feature brings an injectable with the same id "x", told apart by its value, which is the id
 * of the feature. It is made inside `register`, so a feature that comes back brings a new one.
 */
const getNamed = (id: string, ...dependencies: readonly Feature[]) =>
  getFeature({
    id,
    dependencies,
    register: (scope) => {
      events.push(id);
      scope.register(getInjectable({ id: "x", injectionToken: nameToken, instantiate: () => id }));
    },
  });

/**
 * The flag is tied to its feature by id alone and must be registered separately. The box is handed
 * out too, so that a test can switch it or look at its observers.
 */
const getFlag = (feature: Feature, flag = observable.box(false)) => ({
  flag,
  injectable: getInjectable2({
    id: `flag-for-${feature.id}`,
    injectionToken: featureFlagInjectionToken.for(feature.id),
    instantiate: () => () => flag,
  }),
});

/**
 * Sorted, so that expectations do not depend on the order of registration.
 */
const names = () => di.injectMany(nameToken).toSorted();

it("registers dependencies first, and keeps them as long as anybody needs them", () => {
  const shared = getNamed("shared");
  const a = getNamed("a", shared);
  const b = getNamed("b", shared);

  registerFeature(di, a, b);
  expect(events).toEqual(["shared", "a", "b"]);

  // `b` still needs `shared`, so only `a` leaves.
  deregisterFeature(di, a);
  expect(names()).toEqual(["b", "shared"]);

  deregisterFeature(di, b);
  expect(names()).toEqual([]);

  registerFeature(di, a);
  expect(names()).toEqual(["a", "shared"]);

  // Requests are counted: this one raises the count of `a` from 1 to 2, the next line lowers it to
  // 1, and only the second taking back reaches 0 and removes it.
  registerFeature(di, a);
  deregisterFeature(di, a);
  expect(names()).toEqual(["a", "shared"]);

  deregisterFeature(di, a);
  expect(names()).toEqual([]);
});

it("refuses a feature that brings its own flag, by name", () => {
  const a = getNamed("a");
  // The spread keeps both the id "a" and the mark of a feature, so the flag that `register` adds
  // is aimed at the very feature that is being registered.
  const flagged = { ...a, register: (scope: Di2) => scope.register(getFlag(a).injectable) };

  expect(() => registerFeature(di, flagged)).toThrow('Feature "a" brings its own flag');
});

it("registers a feature that was taken back before it was ever asked for", () => {
  const a = getNamed("a");
  // A missing count is read as 1, so this ends at 0 and not at -1. The registration that follows
  // then counts 1, as for a feature that is new.
  deregisterFeature(di, a);
  registerFeature(di, a);

  expect(names()).toEqual(["a"]);
});

it("takes along what depends on a feature that leaves", () => {
  const shared = getNamed("shared");
  const a = getNamed("a", shared);
  registerFeature(di, shared, a);

  // `a` was asked for by itself and its count is still 1, yet it cannot stay without its
  // dependency.
  deregisterFeature(di, shared);

  expect(names()).toEqual([]);
});

it("follows flags, also those that come later", () => {
  const shared = getNamed("shared");
  const flagged = getNamed("flagged", shared);
  const dependent = getNamed("dependent", flagged);
  const { flag, injectable } = getFlag(flagged);
  di.register(injectable);

  registerFeature(di, dependent, flagged);
  expect(names()).toEqual([]);

  runInAction(() => flag.set(true));
  expect(names()).toEqual(["dependent", "flagged", "shared"]);

  // A flag on `shared` that does not hold takes out everything above it as well. Once the flag
  // itself is gone there is no condition left to fail, so all three return.
  const late = getFlag(shared);
  di.register(late.injectable);
  expect(names()).toEqual([]);

  di.deregister(late.injectable);
  expect(names()).toEqual(["dependent", "flagged", "shared"]);
});

it("follows a flag that is registered after its feature, but in one go with it", () => {
  const flagged = getNamed("flagged");
  const { flag, injectable } = getFlag(flagged);
  const bringsFlag = getFeature({ id: "brings-flag", register: (di) => di.register(injectable) });

  // When `flagged` is handled its flag is not there yet, so it is registered at once. Its reaction
  // begins when the action ends, finds the flag at false and takes it out again.
  registerFeature(di, flagged, bringsFlag);
  expect(names()).toEqual([]);

  runInAction(() => flag.set(true));
  expect(names()).toEqual(["flagged"]);
});

it("holds nothing of a feature that was taken back, whether it was registered or not", () => {
  // With false the feature never enters, so there is nothing to deregister, but its reaction must
  // end all the same. Both rounds use the same id, hence the flag is deregistered at the end of
  // each.
  for (const holds of [true, false]) {
    const flagged = getNamed("flagged");
    const { flag, injectable } = getFlag(flagged, observable.box(holds));
    di.register(injectable);
    registerFeature(di, flagged);
    expect(getObserverTree(flag).observers).toHaveLength(1);

    deregisterFeature(di, flagged);
    expect(getObserverTree(flag).observers).toBeUndefined();
    di.deregister(injectable);
  }
});

it("takes out a feature whose clean-up fails, with its dependencies, and takes it in again", () => {
  const shared = getNamed("shared");
  const messy = getFeature({
    id: "messy",
    dependencies: [shared],
    register: (scope) => {
      const [a, b] = ["a", "b"].map((id) =>
        getInjectable({ id, injectionToken: nameToken, instantiate: () => id }),
      ) as [Injectable, Injectable];
      // Throws when the instance of `a` is purged. `b` and `shared` must leave nevertheless, or
      // the second round could not start from an empty container.
      const cleanUp = getInjectable2({
        id: "clean-up",
        injectionToken: instancePurgeCallbackToken.for(a),
        instantiate: () => () => () => {
          throw new Error("no such socket");
        },
      });
      scope.register(a, b, cleanUp);
    },
  });
  const logError = vi.spyOn(console, "error").mockReturnValue();

  for (let round = 1; round <= 2; round += 1) {
    registerFeature(di, messy);
    expect(names()).toEqual(["a", "b", "shared"]);
    deregisterFeature(di, messy);
    expect(names()).toEqual([]);
    // One error is logged for each round, so the total equals the number of the round.
    expect(logError).toHaveBeenCalledTimes(round);
  }
});

it("leaves nothing of a feature that fails, and says whose dependency it was", () => {
  const broken = getFeature({
    id: "broken",
    register: () => {
      throw new Error("boom");
    },
  });
  const shared = getNamed("shared");
  // "fine" is there to be undone: it would show in `names()` if the failure of `broken` left it
  // behind. `shared` must survive, because "other" already holds it.
  const a = getNamed("a", getNamed("fine"), broken, shared);
  registerFeature(di, getNamed("other", shared));

  // Each level of dependency puts its own prefix before the message, from the outermost feature
  // inwards.
  expect(() => registerFeature(di, getNamed("b", a))).toThrow(
    'Failed to register dependency of "b": Failed to register dependency of "a": boom',
  );
  expect(names()).toEqual(["other", "shared"]);
});

it("tells of a failure that comes with a flag", () => {
  const tell = vi.fn();
  const broken = getFeature({
    id: "broken",
    register: () => {
      throw new Error("boom");
    },
  });
  const { flag, injectable } = getFlag(broken);
  di.register(
    injectable,
    getInjectable2({
      id: "tell",
      injectionToken: featureRegistrationFailureInjectionToken,
      instantiate: () => () => tell,
    }),
  );
  // Does not throw, since the flag is false and `broken` is not tried yet. When the flag changes,
  // the failure arises in a reaction, where no caller could catch it, so it goes to the listeners
  // instead.
  registerFeature(di, broken);

  runInAction(() => flag.set(true));

  expect(tell).toHaveBeenCalledExactlyOnceWith({ feature: broken, error: new Error("boom") });
});

it("keeps a flagged injectable registered while its flag holds", () => {
  const flag = observable.box(false);
  const name = getInjectable({ id: "n", injectionToken: nameToken, instantiate: () => "on" });
  const anti = getInjectable({ id: "m", injectionToken: nameToken, instantiate: () => "off" });
  const feature = getFeature({
    id: "feature",
    register: (scope) =>
      scope.register(
        asFeatureFlagged(name, () => flag),
        name,
        asAntiFeatureFlagged(anti, () => flag),
        anti,
      ),
  });
  // The flag is false while the feature registers, so `anti` goes in and `name` stays out. The
  // reactions start when the action ends, see true and swap the two.
  runInAction(() => {
    registerFeature(di, feature);
    flag.set(true);
  });

  expect(names()).toEqual(["on"]);
  runInAction(() => flag.set(false));
  expect(names()).toEqual(["off"]);
  runInAction(() => flag.set(true));
  expect(names()).toEqual(["on"]);
  // The flag is already being followed for `name`, and a second registration would start a second
  // reaction beside the first.
  expect(() => di.register(name)).toThrow(
    'Tried to register feature-flagged injectable "n" twice.',
  );

  deregisterFeature(di, feature);
  // The flag stands at true here, so it takes both steps to offer a leftover reaction a change to
  // true.
  runInAction(() => flag.set(false));
  runInAction(() => flag.set(true));
  expect(names()).toEqual([]);
});

it("follows a flag once for an injectable that left while it did not hold, and came back", () => {
  const flag = observable.box(false);
  const name = getInjectable({ id: "n", injectionToken: nameToken, instantiate: () => "on" });
  const bunch = asFeatureFlagged(name, () => flag);
  const feature = getFeature({ id: "feature", register: (scope) => scope.register(bunch, name) });
  const logError = vi.spyOn(console, "error");
  registerFeature(di, feature);
  // `name` is not registered at this point, so its deregistration decorator is not what ends the
  // reaction. The purge of the state does that, as the missing observers show.
  deregisterFeature(di, feature);
  expect(getObserverTree(flag).observers).toBeUndefined();
  registerFeature(di, feature);

  runInAction(() => flag.set(true));

  expect(names()).toEqual(["on"]);
  // MobX logs what a reaction throws to `console.error`, so silence means that no second follower
  // got in the way.
  expect(logError).not.toHaveBeenCalled();
});

it.each([true, false])("leaves out for good who was taken out while its flag was %s", (holds) => {
  const flag = observable.box(holds);
  const name = getInjectable({ id: "n", injectionToken: nameToken, instantiate: () => "on" });
  // The first feature makes the container ready, including `registerShouldHappenInjectable`, which
  // the decorators of the bunch inject.
  registerFeature(di, getNamed("feature"));
  di.register(
    asFeatureFlagged(name, () => flag),
    name,
  );

  di.deregister(name);
  // Whatever the flag was at first, it ends at true, the value that would bring `name` back if it
  // were still followed.
  runInAction(() => flag.set(!holds));
  runInAction(() => flag.set(true));

  expect(names()).toEqual(["feature"]);
});

it("follows a flag for what the container does not take in", () => {
  const flag = observable.box(true);
  const foreign = getInjectable({
    id: "foreign",
    tags: [overrideForUnitTestingTag],
    instantiate: () => {},
  });
  const logError = vi.spyOn(console, "error").mockReturnValue();
  const feature = getFeature({
    id: "feature",
    register: (scope) =>
      scope.register(
        asFeatureFlagged(foreign, () => flag),
        foreign,
      ),
  });
  registerFeature(di, feature);

  // The container refused `foreign`, so there is nothing to deregister. `follow` compares the flag
  // with what is really registered and returns early.
  runInAction(() => flag.set(false));

  expect(logError).not.toHaveBeenCalled();
});

it("keeps substitutes out of a real process, and ignores flags in a substitute container", () => {
  const substitute = getInjectable({
    id: "substitute",
    tags: [overrideForUnitTestingTag],
    injectionToken: nameToken,
    instantiate: () => "substitute",
  });
  const flagged = getInjectable({ id: "f", injectionToken: nameToken, instantiate: () => "f" });
  const getWithFlag = () =>
    getFeature({
      id: "feature",
      register: (scope) =>
        scope.register(
          asFeatureFlagged(flagged, () => observable.box(false)),
          flagged,
          substitute,
        ),
    });

  registerFeature(di, getWithFlag());
  expect(names()).toEqual([]);

  // This container does not block substitutes, so the override comes in with the first feature and
  // lets `flagged` in although its flag is false.
  di = createContainer("substitute");
  registerFeature(di, getWithFlag());
  expect(names()).toEqual(["f", "substitute"]);
});

it("registers what modules export once", () => {
  const a = getInjectable({ id: "a", injectionToken: nameToken, instantiate: () => "a" });
  // `a` is exported twice and must be registered once. The token and the number are no injectables
  // and are passed over.
  registerInjectablesFromModules(di, [{ a, nameToken, other: 1 }, { default: a }]);

  expect(names()).toEqual(["a"]);
});
