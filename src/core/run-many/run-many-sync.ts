/*
 * Runs the runnables of a token within the call, in an order found while walking the list. Each
 * call reads the registered runnables, verifies their graph and then runs them, with decorators
 * around each one and around the whole. Promises that a runnable returns are not awaited.
 */
import { getInjectable } from "#core/container/injectable.ts";
import {
  runManyDecoratorInjectionToken,
  runManySyncInjectionToken,
  runnableDecoratorInjectionToken,
} from "./contracts.ts";
import { decorateRun } from "./decorate-run.ts";
import { getRunnables, type RunnableWithId } from "./runnables.ts";
import { verifyRunnablesAreDAG } from "./verify-runnables-are-dag.ts";

/** Runs each as soon as its predecessors have returned. */
const runInOrder = (
  runnables: readonly RunnableWithId[],
  run: (runnable: RunnableWithId) => void,
) => {
  const waiting = new Set<RunnableWithId>();
  const finished = new Set<RunnableWithId>();

  const runWhenReady = (runnable: RunnableWithId) => {
    // True for an empty runAfter, so one without predecessors runs at once.
    if (!runnable.runAfter.every((predecessor) => finished.has(predecessor))) {
      return;
    }

    // Removed before it runs and finished only after, so the recursion below finds it once and
    // successors never start early.
    waiting.delete(runnable);
    run(runnable);
    finished.add(runnable);

    for (const successor of waiting) {
      runWhenReady(successor);
    }
  };

  for (const runnable of runnables) {
    waiting.add(runnable);
    runWhenReady(runnable);
  }
};

export const runManySyncInjectable = getInjectable({
  id: "run-many-sync",
  injectionToken: runManySyncInjectionToken,
  instantiate: (di) => (token) =>
    decorateRun(
      (param) => {
        const runnables = getRunnables(di, token);
        // Without this, runnables in a cycle would stay in the waiting set and be skipped
        // silently.
        verifyRunnablesAreDAG(token.id, runnables);

        runInOrder(runnables, ({ id, run }) => {
          const decorators = di.injectMany(runnableDecoratorInjectionToken, {
            runnableId: id,
            token,
          });
          decorateRun(run, decorators)(param as never);
        });
      },
      di.injectMany(runManyDecoratorInjectionToken, token),
    ),
});
