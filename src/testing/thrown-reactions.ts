import { _resetGlobalState, configure } from "mobx";
import { vi } from "vitest";

/**
 * Throws what a reaction throws while the function runs, where it would only be logged:
 *
 *     expect(() => runWithThrownMobxReactions(() => clusters.clear())).toThrow("No cluster");
 */
export const runWithThrownMobxReactions = (fn: () => unknown): never => {
  // It warns that this is for debugging only.
  const warning = vi.spyOn(console, "warn").mockReturnValue();
  configure({ disableErrorBoundaries: true });
  warning.mockRestore();

  try {
    fn();
  } finally {
    configure({ disableErrorBoundaries: false });
    _resetGlobalState();
  }

  throw new Error("Expected a reaction to throw, but none did");
};
