/** Marks a value that its users must not change. */
export const readonly = <Value>(value: Value): Readonly<Value> => value;

/** Lets the type checker refuse a value of type `any`, at no cost when the program runs. */
export const assertNoAny = <Value>(_value: 0 extends 1 & Value ? never : Value): void => {};
