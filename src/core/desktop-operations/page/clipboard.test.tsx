/*
 * Checks that a failed copy ends in a logged warning and not in an exception, both when the
 * browser has no clipboard and when it refuses to write. The getter on `navigator` is replaced for
 * each case and restored afterwards, as both cases share that object.
 */
import { afterEach, expect, it, vi } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { copyToClipboardInjectionToken } from "../contracts.ts";
import { electronRendererFeature } from "./feature.ts";

afterEach(() => {
  vi.restoreAllMocks();
});

it.each([
  ["is not there", undefined],
  ["refuses", { writeText: async () => Promise.reject(new Error("no permission")) }],
])("says in the log that text was not copied, when the clipboard %s", async (_what, clipboard) => {
  vi.spyOn(navigator, "clipboard", "get").mockReturnValue(clipboard as never);
  const di = createContainer("window");
  // Copying is marked as causing side effects, and this test wants the real implementation to run.
  di.permitSideEffects();
  registerFeature(di, electronRendererFeature);
  const logWarning = vi.fn();
  di.override(logWarningInjectionToken, () => logWarning);

  di.inject(copyToClipboardInjectionToken)("kubectl get pods");

  // Copying returns nothing to wait for, and the warning comes from a rejected promise, so it
  // arrives only after the call has returned.
  await vi.waitFor(() => expect(logWarning).toHaveBeenCalledOnce());
  expect(logWarning.mock.calls[0]?.[0]).toBe("[CLIPBOARD]: Failed to copy text to the clipboard");
});
