/*
 * Turns a token into a listener that runs runnables as they appear, using a MobX reaction on the
 * token's computed list. Each listener holds its own stop function, which start replaces and stop
 * calls. Runs go through the orphan promise wrapper and are not awaited here, and runAfter is not
 * consulted.
 */
import { reaction } from "mobx";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { getRunnableImmediateListenerInjectionToken, type RunnableToken } from "./contracts.ts";

export const getRunnableImmediateListenerInjectable = provide(
  getRunnableImmediateListenerInjectionToken,
  (di) => {
    const computedInjectMany = di.inject(computedInjectManyInjectionToken);
    const withOrphanPromiseFor = di.inject(withOrphanPromiseForInjectionToken);

    return <Parameter>(token: RunnableToken<Parameter>) => {
      const runnables = computedInjectMany(token);
      const startRun = withOrphanPromiseFor(`runnable-immediate/${token.id}`)(
        (run: () => unknown) => run(),
      );
      let stop = () => {};

      return {
        start: (parameter: Parameter) => {
          // A second start ends the earlier reaction first, so that one listener never has two.
          stop();
          // New at every start, so a restart runs again what is registered already, while a
          // changed list runs only instances not seen yet.
          const seen = new WeakSet<object>();

          stop = reaction(
            () => runnables.get(),
            (current) => {
              for (const runnable of current.filter((one) => !seen.has(one))) {
                seen.add(runnable);
                startRun(() => runnable.run(parameter));
              }
            },
            { fireImmediately: true },
          );
        },
        stop: () => stop(),
      };
    };
  },
);
