/*
 * Wraps React's `act`, turning on the flag it looks for only while the action runs.
 */
import { act as actInReact } from "react";

const environment: { IS_REACT_ACT_ENVIRONMENT?: boolean | undefined } = globalThis as never;

/** Waits until components show what an action has changed. */
export const act = async (action: () => unknown): Promise<void> => {
  const before = environment.IS_REACT_ACT_ENVIRONMENT;
  environment.IS_REACT_ACT_ENVIRONMENT = true;

  try {
    await actInReact(async () => {
      await action();
    });
  } finally {
    // Puts back the earlier value, even undefined, also when the action throws.
    environment.IS_REACT_ACT_ENVIRONMENT = before;
  }
};
