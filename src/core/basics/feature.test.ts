/*
 * Holds the utility feature to two promises: ids depend on their parts alone, and failures of work
 * that nobody waits for reach the log. Both tests build a fresh container through one helper,
 * which replaces the logger with a spy.
 */
import { expect, it, vi } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { createAbortError } from "#core/utilities/errors/errors.ts";
import { getPredictableIdInjectionToken, withOrphanPromiseForInjectionToken } from "./contracts.ts";
import { utilityFeature } from "./feature.ts";

const createUtilities = () => {
  const di = createContainer("test");
  const logError = vi.fn();
  registerFeature(di, utilityFeature);
  di.override(logErrorInjectionToken, () => logError);

  return { di, logError };
};

it("always gives the same parts the same id", () => {
  const getPredictableId = createUtilities().di.inject(getPredictableIdInjectionToken);

  // Users' settings are kept under these ids: they must never change.
  expect(getPredictableId("local-kubeconfigs", "prod/ümläut")).toBe(
    "ff134213ca447d25b4a8a115c66517b3",
  );
  // Both pairs read "abc" when run together; hashing the parts as a JSON array keeps their
  // borders, so the ids differ.
  expect(getPredictableId("ab", "c")).not.toBe(getPredictableId("a", "bc"));
});

it("logs why work failed that nobody waits for, unless it was cancelled", async () => {
  const { di, logError } = createUtilities();
  const withOrphanPromiseFor = di.inject(withOrphanPromiseForInjectionToken);
  const error = new Error("disk full");

  const fail = withOrphanPromiseFor("some-work")((failure: Error) => {
    throw failure;
  });

  expect(fail(error)).toBeUndefined();
  fail(createAbortError());

  // Failures are caught in a promise callback, after `fail` has returned, so the log has to be
  // waited for.
  await vi.waitFor(() => expect(logError).toHaveBeenCalled());
  expect(logError.mock.calls).toEqual([['[ORPHAN-PROMISE]: "some-work" failed', error]]);
});
