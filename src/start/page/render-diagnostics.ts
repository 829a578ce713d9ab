/*
 * Hangs a listener on React's hook that logs, after a commit, the names of the components drawn in
 * it. `getDrawn` collects them by walking the tree from its root, parents before their children.
 */
import { beforeApplicationIsLoadingInjectionToken } from "#core/application/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { logInfoInjectionToken } from "#core/logging/contracts.ts";
import { environmentVariableInjectionToken2 } from "#core/platform/contracts.ts";
import { type Fiber, reactHook } from "./react-hook.ts";

/** With `ATTACH_REACT_RENDER_PERF_LOGGING=yes`, windows log which components they draw. */
export const renderDiagnosticsInjectable = getInjectable({
  id: "render-diagnostics",
  injectionToken: beforeApplicationIsLoadingInjectionToken,
  instantiate: (di) => {
    const isWanted = di.inject(
      environmentVariableInjectionToken2,
      "ATTACH_REACT_RENDER_PERF_LOGGING",
    );
    const logInfo = di.inject(logInfoInjectionToken);

    return {
      run: () => {
        // Read once, in this phase: a later change of the variable has no effect.
        if (isWanted.get()) {
          reactHook.onCommitFiberRoot = (_rendererId, { current }) =>
            logInfo(`[RENDERING]: ${getDrawn(current).join(", ")}`);
        }
      },
    };
  },
});

const wasDrawn = 1;

const getDrawn = ({ type, flags, child, alternate }: Fiber): readonly string[] => {
  // `Object` makes something to destructure of `null` and of a string such as `button`; neither
  // yields a name.
  const { displayName, name = displayName } = Object(type) as Exclude<Fiber["type"], string | null>;
  // One bit among others: flags of 5 count as drawn, flags of 4 don't. A component without a name
  // is left out, but what is below it is still searched.
  const drawn = flags & wasDrawn && name ? [name] : [];

  // What is below stays the same object when nothing of it was drawn.
  for (let part = child === alternate?.child ? null : child; part; part = part.sibling) {
    drawn.push(...getDrawn(part));
  }

  return drawn;
};
