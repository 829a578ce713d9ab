/*
 * Starts all runnables of a token together and lets each wait for its own predecessors. A run
 * reads and verifies the current list, then injects one execution per runnable; an execution
 * injects those of its predecessors in the same way. Since executions are kept by key, a
 * predecessor shared by several runnables is one promise that they all await.
 */
import {
  getInjectable,
  getKeyedSingletonCompositeKey,
  lifecycleEnum,
} from "#core/container/injectable.ts";
import {
  type AnyRunnableToken,
  runManyDecoratorInjectionToken,
  runManyInjectionToken,
  runnableDecoratorInjectionToken,
} from "./contracts.ts";
import { decorateRun } from "./decorate-run.ts";
import { getRunnables, type RunnableWithId } from "./runnables.ts";
import { verifyRunnablesAreDAG } from "./verify-runnables-are-dag.ts";

type Execution = {
  readonly runnable: RunnableWithId;
  readonly param: unknown;
  readonly token: AnyRunnableToken;
};

/** Being kept, it runs a runnable once for all that wait for it, and never again for the same parameter. */
export const executeRunnableInjectable = getInjectable({
  id: "execute-runnable",
  lifecycle: lifecycleEnum.keyedSingleton({
    // The token is not in the key, so a runnable id and an equal key for the parameter are enough
    // to share an execution.
    getInstanceKey: (_di, { runnable, param }: Execution) =>
      getKeyedSingletonCompositeKey(runnable.id, param),
  }),
  instantiate: async (di, { runnable, param, token }: Execution): Promise<void> => {
    const run = decorateRun(
      runnable.run,
      di.injectMany(runnableDecoratorInjectionToken, { runnableId: runnable.id, token }),
    );

    await Promise.all(
      runnable.runAfter.map((predecessor) =>
        di.inject(executeRunnableInjectable, { runnable: predecessor, param, token }),
      ),
    );
    // Decorators surround only this call, so a timing one leaves out the wait for predecessors.
    await run(param as never);
  },
});

export const runManyInjectable = getInjectable({
  id: "run-many",
  injectionToken: runManyInjectionToken,
  instantiate: (di) => (token) =>
    decorateRun(
      async (param) => {
        const runnables = getRunnables(di, token);
        // Must come first: executions follow runAfter recursively, and a cycle would leave none
        // that could start.
        verifyRunnablesAreDAG(token.id, runnables);

        await Promise.all(
          runnables.map((runnable) =>
            di.inject(executeRunnableInjectable, { runnable, param, token }),
          ),
        );
      },
      di.injectMany(runManyDecoratorInjectionToken, token),
    ),
});
