/**
 * A function that runs the action when the condition holds by then. The condition is a value, or a
 * function that gives one.
 */
export const If =
  <Outcome>(condition: unknown, action: () => Outcome) =>
  (): Outcome | undefined =>
    (typeof condition === "function" ? condition() : condition) ? action() : undefined;

/** A function that is called if a condition holds that is yet to come: `pipeline(isOpen(), IfTrue(close))`. */
export const IfTrue =
  <Outcome>(action: () => Outcome) =>
  (condition: unknown): Outcome | undefined =>
    If(condition, action)();
