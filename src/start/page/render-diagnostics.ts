import { isEqualWith } from "es-toolkit";
import { beforeApplicationIsLoadingInjectionToken } from "#core/application/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { logInfoInjectionToken } from "#core/logging/contracts.ts";
import { environmentVariableInjectionToken2 } from "#core/platform/contracts.ts";
import { type Fiber, reactHook } from "./react-hook.ts";

/** With `ATTACH_REACT_RENDER_PERF_LOGGING=yes`, windows log what they draw again without need. */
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
        if (isWanted.get()) {
          reactHook.onCommitFiberRoot = (_rendererId, { current }) =>
            tellNeedlessDrawings(current, logInfo);
        }
      },
    };
  },
});

const tellNeedlessDrawings = (fiber: Fiber, tell: (message: string) => void) => {
  const props = getNeedlesslyNewProps(fiber);

  if (props.length > 0) {
    tell(`[RENDERING]: ${nameOf(fiber)} was drawn again for equal props: ${props.join(", ")}`);
  }

  // What is below stays the same object when nothing of it was drawn.
  if (fiber.child !== fiber.alternate?.child) {
    for (let child = fiber.child; child; child = child.sibling) {
      tellNeedlessDrawings(child, tell);
    }
  }
};

/** `React.memo` makes the one or the other, and so does `observer`. */
const pureTags = [14, 15];
const wasDrawn = 1;

/** Those that are other objects than before with the same content, if there was no other reason to draw. */
const getNeedlesslyNewProps = ({ tag, flags, memoizedProps, alternate }: Fiber) => {
  if (!alternate || !pureTags.includes(tag) || !(flags & wasDrawn)) {
    return [];
  }

  const changed = Object.keys({ ...alternate.memoizedProps, ...memoizedProps }).filter(
    (name) => memoizedProps[name] !== alternate.memoizedProps[name],
  );
  const isNeedless = changed.every((name) =>
    isEqualWith(memoizedProps[name], alternate.memoizedProps[name], areSameFunction),
  );

  return isNeedless ? changed : [];
};

const areSameFunction = (one: unknown, other: unknown) =>
  typeof one === "function" && typeof other === "function"
    ? String(one) === String(other)
    : undefined;

/** With the component around it, since the build shortens the names of functions. */
const nameOf = ({ type, return: parent }: Fiber): string => {
  const { displayName, name } = Object(type) as Exclude<Fiber["type"], string | null>;

  return displayName ?? [name, parent && nameOf(parent)].filter(Boolean).join(" in ");
};
