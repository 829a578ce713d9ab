/*
 * Tries out how a feature's substitutes get into a container. Each test makes its own container,
 * registers the shared feature and then runs all runnables, since nothing is substituted before
 * that. The real instances give other results than the substitutes, so that the expectations show
 * which of them was used.
 */
import { expect, it, vi } from "vitest";
import { createContainer } from "./container.ts";
import { getFeature } from "./features/feature.ts";
import { registerFeature } from "./features/register-feature.ts";
import { getInjectable, getInjectable2 } from "./injectable.ts";
import { getInjectionToken, getInjectionToken2 } from "./injection-token.ts";
import {
  getGlobalOverride,
  getGlobalOverrideForFunction,
  getTestUtilRunnableForOverrides,
  registerDefaultTestDouble,
  runAllTestUtilityRunnables,
} from "./substitutes.ts";
import { subWindowOnly } from "./window-only.ts";

const homeFolderInjectable = getInjectable({
  id: "home-folder",
  causesSideEffects: true,
  instantiate: () => "/root",
});

/**
 * The real function does nothing and returns undefined, so an error on calling it can only come
 * from the substitute.
 */
const openLinkInjectable = getInjectable2({
  id: "open-link-in-browser",
  causesSideEffects: true,
  instantiate: () => () => (address: string) => void address,
});

const subWindowTitleInjectable = getInjectable({
  id: "sub-window-title",
  tags: [subWindowOnly],
  instantiate: () => "real",
});

const greetingToken = getInjectionToken<string>({ id: "greeting" });
const getAgeToken = getInjectionToken2<(name: string) => number>({
  id: "age",
  cardinality: "one",
})();

/**
 * Brings a substitute for the sub-window title without registering the title itself. The tests
 * rely on this: where nobody registers the title, its override has to be skipped.
 */
const feature = getFeature({
  id: "some-feature",
  register: (di) =>
    di.register(
      homeFolderInjectable,
      openLinkInjectable,
      getTestUtilRunnableForOverrides({
        globalOverrides: [
          getGlobalOverride(homeFolderInjectable, () => "/home/somebody"),
          getGlobalOverrideForFunction(openLinkInjectable),
          getGlobalOverride(subWindowTitleInjectable, () => "substitute"),
        ],
        defaultOverrides: [
          registerDefaultTestDouble(greetingToken, () => "hello"),
          registerDefaultTestDouble(getAgeToken, () => (name) => name.length),
        ],
      }),
    ),
});

it("puts a feature's substitutes where its side effects were", () => {
  const di = createContainer("test");
  registerFeature(
    di,
    feature,
    getFeature({
      id: "other",
      // A second runnable with the same id, in another feature and with both lists left out, which
      // has to count as no substitutions.
      register: (scope) => scope.register(getTestUtilRunnableForOverrides({})),
    }),
  );
  // Has to come before the runnables: the default for the greeting gives way only to what is
  // registered by then, hence "hi" and not "hello".
  di.register(
    getInjectable({ id: "own-greeting", injectionToken: greetingToken, instantiate: () => "hi" }),
  );
  runAllTestUtilityRunnables(di);

  expect(di.inject(homeFolderInjectable)).toBe("/home/somebody");
  expect(di.inject(greetingToken)).toBe("hi");
  // No one registered an age, so the default counts the letters of "Ada".
  expect(di.inject(getAgeToken, "Ada")).toBe(3);
});

it("asks for a function that a test needs and nobody gave", () => {
  const di = createContainer("test");
  // Keeps the expected warning out of the test's output and records its arguments.
  const warn = vi.spyOn(console, "warn").mockReturnValue();
  registerFeature(di, feature);
  runAllTestUtilityRunnables(di);

  // Injecting succeeds, and only the call of the injected function throws. The name of the mock is
  // the id in camel case with "Mock" added.
  expect(() => di.inject(openLinkInjectable)("https://example.com")).toThrow(
    'Tried to invoke a function "open-link-in-browser" without override. Add eg. "di.override(openLinkInBrowserMock)" to the unit test interested in this.',
  );
  // The substitute passes its arguments to the warning as one array, so that array is one element
  // of the recorded call.
  expect(warn.mock.lastCall).toContainEqual(["https://example.com"]);
});

it("substitutes what is confined to some windows only where it is registered", () => {
  const di = createContainer("test");
  // Registered before the runnables run, which is what lets the override through despite the tag.
  di.register(subWindowTitleInjectable);
  registerFeature(di, feature);
  runAllTestUtilityRunnables(di);

  expect(di.inject(subWindowTitleInjectable)).toBe("substitute");
});
