import { isPlainRecord } from "#kube/api/documents.ts";

/** What tells the items of a list apart, as in Kubernetes. Mounts of one volume have its name in common. */
const mergeKeys = ["mountPath", "devicePath", "name", "containerPort", "port"] as const;

type Item = Readonly<Record<string, unknown>>;

const findMergeKey = (...lists: readonly (readonly unknown[])[]) =>
  mergeKeys.find((key) =>
    lists.every((list) => {
      const values = list.map((item) => (isPlainRecord(item) ? item[key] : undefined));

      return !values.includes(undefined) && new Set(values).size === list.length;
    }),
  );

const mergeLists = (list: readonly unknown[], changes: readonly unknown[]) => {
  const key = findMergeKey(list, changes);

  if (!key) {
    return changes;
  }

  const isSame = (one: unknown) => (other: unknown) => (one as Item)[key] === (other as Item)[key];

  return [
    ...list.map((item) => {
      const change = changes.find(isSame(item));

      return change ? mergeObjects(item, change) : item;
    }),
    ...changes.filter((change) => !list.some(isSame(change))),
  ];
};

/** Brings a part of an object into the whole, where it wins. Items of lists are found as kubectl does. */
export const mergeObjects = (whole: unknown, part: unknown): unknown => {
  if (Array.isArray(whole) && Array.isArray(part)) {
    return mergeLists(whole, part);
  }

  return isPlainRecord(whole) && isPlainRecord(part)
    ? {
        ...whole,
        ...Object.fromEntries(
          Object.entries(part).map(([name, value]) => [name, mergeObjects(whole[name], value)]),
        ),
      }
    : part;
};
