/**
 * Prepares conditions for display: each keeps its fields and gains a tooltip, which prefers the
 * message to the reason, and a flag. An absent list gives an empty one.
 */
type Condition = {
  readonly type: string;
  readonly status: string;
  readonly reason?: string;
  readonly message?: string;
  readonly lastTransitionTime?: string;
};

export type ReadableCondition = Condition & {
  /**
   * False for "Unknown" as well as "False".
   */
  readonly isReady: boolean;
  readonly tooltip: string;
};

/** Conditions with what is shown of them. */
export const getReadableConditions = (
  conditions: readonly Condition[] = [],
): readonly ReadableCondition[] =>
  conditions.map((condition) => ({
    ...condition,
    isReady: condition.status === "True",
    tooltip: `${condition.message || condition.reason || ""} (${condition.lastTransitionTime})`,
  }));
