import { isObject } from "#core/utilities/values/defined.ts";

type FieldOf<Value, Field extends PropertyKey> = unknown extends Value
  ? unknown
  : Value extends object
    ? Field extends keyof Value
      ? Value[Field]
      : unknown
    : undefined;

/** Reads a field of whatever may have it: `pods.map(pickField("name"))` */
export const pickField =
  <Field extends PropertyKey>(field: Field) =>
  <Value>(value: Value): FieldOf<Value, Field> =>
    (isObject(value) ? (value as Record<Field, unknown>)[field] : undefined) as FieldOf<
      Value,
      Field
    >;

/** The platform's functions of records, with the types of keys kept. */
export const object = {
  entries: <Key extends string, Value>(record: { readonly [Name in Key]?: Value }) =>
    Object.entries(record) as [Key, Value][],

  keys: <Key extends string>(record: { readonly [Name in Key]?: unknown }) =>
    Object.keys(record) as Key[],

  fromEntries: <Key extends PropertyKey, Value>(entries: Iterable<readonly [Key, Value]>) =>
    Object.fromEntries(entries) as Record<Key, Value>,
};
