import { isDefined, isObject } from "./defined.ts";

/** Tells whether a value is of a type, and lets the caller treat it as such. */
export type Guard<Value> = (value: unknown) => value is Value;

export const isString: Guard<string> = (value) => typeof value === "string";
export const isNumber: Guard<number> = (value) => typeof value === "number";
export const isBoolean: Guard<boolean> = (value) => typeof value === "boolean";
export const isBuffer: Guard<Uint8Array> = (value) => value instanceof Uint8Array;

/** True for lists of numbers of one size, such as `Float64Array`. */
export const isTypedArray = (
  value: unknown,
): value is ArrayBufferView & ArrayLike<number | bigint> =>
  ArrayBuffer.isView(value) && !(value instanceof DataView);

/** True for a list with one item for each guard: `isTuple(entry, isString, isNumber)` */
export const isTuple = <Items extends readonly unknown[]>(
  value: unknown,
  ...areItems: { readonly [Index in keyof Items]: Guard<Items[Index]> }
): value is Items =>
  Array.isArray(value) &&
  value.length === areItems.length &&
  areItems.every((isItem, index) => isItem(value[index]));

export const isFunction = (value: unknown): value is (...args: never[]) => unknown =>
  typeof value === "function";

/** True for promises, and for objects with a `then` function of their own. */
export const isPromiseLike = (value: unknown): value is PromiseLike<unknown> =>
  value instanceof Promise || (isObject(value) && hasTypedProperty(value, "then", isFunction));

/** A guard for the outcomes of `Promise.allSettled`, as is `isPromiseSettledRejected`. */
export const isPromiseSettledFulfilled = <Value>(
  outcome: PromiseSettledResult<Value>,
): outcome is PromiseFulfilledResult<Value> => outcome.status === "fulfilled";

export const isPromiseSettledRejected = (
  outcome: PromiseSettledResult<unknown>,
): outcome is PromiseRejectedResult => outcome.status === "rejected";

// biome-ignore lint/suspicious/noShadowRestrictedNames: it is that very question, asked of any object
export const hasOwnProperty = <Subject extends object, Key extends PropertyKey>(
  subject: Subject,
  key: Key,
): subject is Subject & Record<Key, unknown> => Object.hasOwn(subject, key);

export const hasOwnProperties = <Subject extends object, Key extends PropertyKey>(
  subject: Subject,
  keys: readonly Key[],
): subject is Subject & Record<Key, unknown> => keys.every((key) => Object.hasOwn(subject, key));

/** `hasTypedProperty(error, "code", isString)` */
export const hasTypedProperty = <Subject extends object, Key extends PropertyKey, Value>(
  subject: Subject,
  key: Key,
  isValue: Guard<Value>,
): subject is Subject & Record<Key, Value> => hasOwnProperty(subject, key) && isValue(subject[key]);

export const hasStringProperty = <Subject extends object, Key extends PropertyKey>(
  subject: Subject,
  key: Key,
): subject is Subject & Record<Key, string> => hasTypedProperty(subject, key, isString);

/** True also where the property is missing or `undefined`. */
export const hasOptionalTypedProperty = <Subject extends object, Key extends PropertyKey, Value>(
  subject: Subject,
  key: Key,
  isValue: Guard<Value>,
): subject is Subject & { readonly [Name in Key]?: Value | undefined } =>
  !hasOwnProperty(subject, key) || subject[key] === undefined || isValue(subject[key]);

/** `isRecord(labels, isString, isString)` */
export const isRecord = <Key extends PropertyKey, Value>(
  value: unknown,
  isKey: Guard<Key>,
  isValue: Guard<Value>,
): value is Record<Key, Value> =>
  isObject(value) &&
  Object.entries(value).every(([key, property]) => isKey(key) && isValue(property));

export const hasDefinedTupleKey = <Pair extends readonly [unknown, unknown]>(
  pair: Pair,
): pair is Pair & readonly [NonNullable<Pair[0]>, Pair[1]] => isDefined(pair[0]);

/** `Object.entries(labels).filter(hasDefinedTupleValue)` */
export const hasDefinedTupleValue = <Pair extends readonly [unknown, unknown]>(
  pair: Pair,
): pair is Pair & readonly [Pair[0], NonNullable<Pair[1]>] => isDefined(pair[1]);

/** `pods.filter(hasDefiniteField("nodeName"))` */
export const hasDefiniteField =
  <Field extends PropertyKey>(field: Field) =>
  <Subject extends { readonly [Name in Field]?: unknown }>(
    subject: Subject,
  ): subject is Subject & { readonly [Name in Field]: NonNullable<Subject[Name]> } =>
    isDefined(subject[field]);

/** Fixes the further arguments of a guard: `values.filter(bindPredicate(isRecord, isString, isNumber))` */
export const bindPredicate =
  <Value, Narrowed extends Value, const Rest extends readonly unknown[]>(
    predicate: (value: Value, ...rest: Rest) => value is Narrowed,
    ...rest: Rest
  ) =>
  (value: Value): value is Narrowed =>
    predicate(value, ...rest);
