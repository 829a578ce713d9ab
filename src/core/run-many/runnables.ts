import type { Runnable } from "#core/application/contracts.ts";
import type { Di } from "#core/container/di.ts";
import type { AnyRunnableToken, RunnableToken } from "./contracts.ts";

/** A runnable as it is run. Its predecessors may be of other tokens, and may lead back to it. */
export type RunnableWithId = {
  readonly id: string;
  readonly run: (parameter: never) => unknown;
  readonly runAfter: readonly RunnableWithId[];
};

/** The runnables that are registered on a token now, with their predecessors. */
export const getRunnables = (
  di: Pick<Di, "injectWithMeta" | "injectManyWithMeta">,
  token: AnyRunnableToken,
): readonly RunnableWithId[] => {
  const built = new Map<string, RunnableWithId>();

  const build = ({
    instance: { run, runAfter = [] },
    meta: { id },
  }: {
    readonly instance: Runnable<never>;
    readonly meta: { readonly id: string };
  }): RunnableWithId => {
    const existing = built.get(id);

    if (existing) {
      return existing;
    }

    const predecessors: RunnableWithId[] = [];
    const runnable = { id, run, runAfter: predecessors };
    // Before its predecessors, which may lead back to it.
    built.set(id, runnable);

    for (const predecessor of [runAfter].flat()) {
      if (predecessor) {
        predecessors.push(build(di.injectWithMeta(predecessor as RunnableToken<never>)));
      }
    }

    return runnable;
  };

  return di.injectManyWithMeta(token).map(build);
};
