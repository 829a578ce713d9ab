import { act as actInReact } from "react";
import { flushPromises } from "../time.ts";

const environment: { IS_REACT_ACT_ENVIRONMENT?: boolean | undefined } = globalThis as never;

/** Waits until components show what an action has changed, also where main has to be asked. */
export const act = async (action: () => unknown): Promise<void> => {
  const before = environment.IS_REACT_ACT_ENVIRONMENT;
  environment.IS_REACT_ACT_ENVIRONMENT = true;

  try {
    await actInReact(async () => {
      await action();
      await flushPromises();
    });
  } finally {
    environment.IS_REACT_ACT_ENVIRONMENT = before;
  }
};

/** Lets components show at once what an action changes. */
export const actAtOnce = (action: () => void): void => {
  const before = environment.IS_REACT_ACT_ENVIRONMENT;
  environment.IS_REACT_ACT_ENVIRONMENT = true;

  try {
    void actInReact(action);
  } finally {
    environment.IS_REACT_ACT_ENVIRONMENT = before;
  }
};
