/*
 * Checks the helpers that put recording, pending or failing functions in the place of injectables
 * and tokens. Each test makes its own container, replaces or decorates a target, injects it as
 * application code would and looks at both the result and the recorded calls. The doubling
 * functions at the top are shared, and their real results differ from the mocked ones, which shows
 * who answered.
 */
import { expect, it, vi } from "vitest";
import type { Injectable } from "#core/container/alias.ts";
import { createContainer } from "#core/container/container.ts";
import { getInjectable, getInjectable2, lifecycleEnum, make } from "#core/container/injectable.ts";
import {
  getInjectionToken,
  getInjectionToken2,
  getServiceInjectionToken,
} from "#core/container/injection-token.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import {
  getAsyncFactoryOverrideOf,
  getAsyncOverrideOf,
  getAsyncOverrideWithParamsOf,
  getOverrideOf,
  getOverrideWithParamsOf,
  getSpyFactoryOf,
  getSpyOf,
  getStrictOverrideOf,
} from "./overrides.ts";
import { getPromiseStatus } from "./time.ts";

type Double = (number: number) => number;

const first = make("first", (): Double => (number) => 2 * number);
const second = getInjectable2({
  id: "second",
  // The outer function receives the container and the inner one the parameters, here none, before
  // the doubling function comes out.
  instantiate: () => (): Double => (number) => 2 * number,
});
/**
 * Gives a promise of its function, so the spy has to wait for the instance before it can wrap it.
 */
const later = make("later", async (): Promise<Double> => (number) => 2 * number);
const firstToken = getInjectionToken<Double>({ id: "first-token" });
const secondToken = getServiceInjectionToken<Double>("second-token");

const podOfCluster = getInjectable({
  id: "pod-of-cluster",
  lifecycle: lifecycleEnum.transient,
  instantiate: (_di, cluster: string) => (name: string) => `${cluster}/${name}`,
});

it.each([first, second, firstToken, secondToken])(
  "records the calls of what stands in for $id, registered or not",
  (target) => {
    const di = createContainer("test");
    getOverrideOf(di, target).mockReturnValue(5);

    // Tokens have no `instantiate` and stay unregistered. Injectables are registered after the
    // override, which must still win: 5, where the real function gives 2 for 1.
    if ("instantiate" in target) {
      di.register(target as typeof first);
    }

    expect(di.inject(target)(1)).toBe(5);
  },
);

it("spies on functions that still do their work", async () => {
  const di = createContainer("test");
  di.register(first, second, later);

  for (const target of [first, second, later] as Injectable<() => MaybePromise<Double>>[]) {
    const spy = getSpyOf(di, target);

    // Awaiting does nothing to the two plain functions and unwraps the third, so one loop serves
    // them all. 4 becomes 8, so the real work was done.
    expect((await di.inject(target))(4)).toBe(8);
    expect(spy).toHaveBeenCalledWith(4);
  }
});

it("leaves calls pending until the test settles them, the oldest first", async () => {
  const di = createContainer("test");
  const load = getAsyncOverrideOf(
    di,
    getInjectionToken<(name: string) => Promise<string>>({ id: "load" }),
  );
  // Both calls must be made before settling, as `resolve` settles a call that is already waiting.
  const [one, other] = [load("a"), load("b")];

  await load.resolve("A");

  expect(await one).toBe("A");
  expect(await getPromiseStatus(other)).toEqual({ fulfilled: false });
});

it("lets the test settle instances by their parameter", async () => {
  const di = createContainer("test");
  const pod = getInjectable({
    id: "pod",
    lifecycle: lifecycleEnum.transient,
    instantiate: async (_di, name: string) => `pod ${name}`,
  });
  di.register(pod);
  const getPod = getAsyncFactoryOverrideOf(di, pod);

  // Here the instance itself is what stays pending, not a call of it.
  const instance = di.inject(pod, "web");
  await getPod.resolve("other");

  expect(getPod).toHaveBeenCalledWith("web");
  expect(await instance).toBe("other");
});

it("tells functions apart that are injected with parameters", async () => {
  const di = createContainer("test");
  const readLogsToken = getInjectionToken2<(pod: string) => (lines: number) => Promise<string>>({
    id: "read-logs",
    cardinality: "one",
  })();
  di.register(podOfCluster);
  const readLogs = getAsyncOverrideWithParamsOf(di, readLogsToken);
  // The parameter of the injection and that of the call arrive in one list: "a" and "web" give
  // "web in a", where the real function gives "a/web".
  getOverrideWithParamsOf(di, podOfCluster).mockImplementation(
    (cluster, name) => `${name} in ${cluster}`,
  );

  const logs = di.inject(readLogsToken, "web")(10);
  await readLogs.resolve("some lines");

  expect(await logs).toBe("some lines");
  expect(readLogs).toHaveBeenCalledWith("web", 10);
  expect(di.inject(podOfCluster, "a")("web")).toBe("web in a");
});

it("records what instances are made for", () => {
  const di = createContainer("test");
  di.register(podOfCluster);
  const getPodOfCluster = getSpyFactoryOf(di, podOfCluster);

  expect(di.inject(podOfCluster, "a")("web")).toBe("a/web");
  // Only the parameter of the injection is recorded here, not the "web" of the later call.
  expect(getPodOfCluster).toHaveBeenCalledExactlyOnceWith("a");
});

it("fails a call whose outcome the test has not said", () => {
  const di = createContainer("test");
  // Keeps the expected error out of the test output and records its arguments for the check below.
  const log = vi.spyOn(console, "error").mockReturnValue();
  const double = getStrictOverrideOf(di, firstToken);

  // Injecting succeeds; it is the call that throws.
  expect(() => di.inject(firstToken)(3)).toThrow(
    "Tried to call override of (first-token) without specifying as mock return value or similar",
  );
  expect(log.mock.lastCall?.[1]).toEqual({ parameters: [3] });

  // Giving a return value replaces the failing implementation, also for a container that has
  // already injected the function.
  double.mockReturnValue(6);
  expect(di.inject(firstToken)(3)).toBe(6);
});
