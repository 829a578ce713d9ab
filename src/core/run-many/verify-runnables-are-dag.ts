/*
 * Checks the graph of runnables by walking from those without predecessors to their successors. A
 * path that meets itself is a cycle, and an id that no walk reaches means a predecessor outside
 * the list.
 */
import { getOrInsertSet } from "#core/utilities/collections/maps.ts";
import type { RunnableWithId } from "./runnables.ts";

const quote = (id: string) => `"${id}"`;

/** Throws unless every runnable can run, each after its predecessors. */
export const verifyRunnablesAreDAG = (
  tokenId: string,
  runnables: readonly RunnableWithId[],
): void => {
  const successors = new Map<string, Set<string>>();

  for (const { id, runAfter } of runnables) {
    // Entered even without successors, since the keys are searched for unreached ids later.
    getOrInsertSet(successors, id);

    for (const predecessor of runAfter) {
      getOrInsertSet(successors, predecessor.id).add(id);
    }
  }

  const reached = new Set<string>();

  const walk = (id: string, path: readonly string[]) => {
    // Asked before the check for reached ids, which would otherwise end the walk quietly at the
    // repeated id and hide the cycle.
    if (path.includes(id)) {
      throw new Error(`Cycle in runnable graph: ${[...path, id].map(quote).join(" -> ")}`);
    }

    if (reached.has(id)) {
      return;
    }

    reached.add(id);

    for (const successor of successors.get(id) ?? []) {
      walk(successor, [...path, id]);
    }
  };

  for (const { id, runAfter } of runnables) {
    if (runAfter.length === 0) {
      walk(id, []);
    }
  }

  const unreached = successors.keys().find((id) => !reached.has(id));

  if (unreached === undefined) {
    return;
  }

  const runnable = runnables.find(({ id }) => id === unreached);

  // Known only as a predecessor, so it belongs to another token.
  if (!runnable) {
    throw new Error(
      `Runnable ${quote(unreached)} is not part of the injection token ${quote(tokenId)}`,
    );
  }

  const predecessors = runnable.runAfter.map(({ id }) => quote(id)).join(", ");

  throw new Error(
    `Runnable ${quote(unreached)} is unreachable for injection token ${quote(tokenId)}: run afters ${predecessors} are a part of different injection tokens.`,
  );
};
