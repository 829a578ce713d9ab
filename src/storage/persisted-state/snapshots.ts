import {
  _getAdministration,
  type IObservableArray,
  type IObservableValue,
  isBoxedObservable,
  isObservable,
  isObservableArray,
  isObservableMap,
  isObservableSet,
  type ObservableMap,
  type ObservableSet,
  observable,
  runInAction,
  untracked,
} from "mobx";
import { isObject } from "#core/utilities/values/defined.ts";
import { hasTypedProperty, isFunction, isString } from "#core/utilities/values/guards.ts";
import type { PersistableState, Predicate } from "./contracts.ts";

/** The content of a state, as it crosses to other processes and into files. */
export type Snapshot = { readonly type: string; readonly value: unknown };

/** One change of a state. */
export type Change = {
  readonly type: "splice" | "update" | "add" | "delete";
  readonly index?: number;
  /** The item before a place in a list where something is added. */
  readonly previous?: unknown;
  readonly removed?: readonly unknown[];
  readonly added?: readonly unknown[];
  readonly name?: unknown;
  readonly oldValue?: unknown;
  readonly newValue?: unknown;
};

type Kind<State = never, Value = never> = {
  readonly recognises: (state: unknown) => boolean;
  readonly create: () => PersistableState;
  readonly read: (state: State) => unknown;
  readonly write: (state: State, value: Value) => unknown;
  readonly apply: (state: State, change: Change) => unknown;
  readonly itemOf: (change: Change) => unknown;
};

const boxes: Kind<IObservableValue<unknown>, unknown> = {
  recognises: isBoxedObservable,
  create: () => observable.box(undefined, { deep: false }),
  read: (box) => box.get(),
  write: (box, value) => box.set(value),
  apply: (box, { newValue }) => box.set(newValue),
  itemOf: () => "value",
};

const lists: Kind<IObservableArray<unknown>, readonly unknown[]> = {
  recognises: isObservableArray,
  create: () => observable.array([], { deep: false }),
  read: (list) => list.slice(),
  write: (list, items) => list.replace([...items]),
  apply: (list, { type, index = 0, removed = [], added = [], newValue }) => {
    if (type === "splice") {
      list.spliceWithArray(index, removed.length, [...added]);
    } else if (type === "update") {
      list[index] = newValue;
    }
  },
  // Every change moves other items.
  itemOf: () => "items",
};

const maps: Kind<ObservableMap<unknown, unknown>, readonly (readonly [unknown, unknown])[]> = {
  recognises: isObservableMap,
  create: () => observable.map([], { deep: false }),
  read: (map) => [...map],
  write: (map, entries) => map.replace(entries),
  apply: (map, { type, name, newValue }) => {
    if (type === "delete") {
      map.delete(name);
    } else if (type !== "splice") {
      map.set(name, newValue);
    }
  },
  itemOf: ({ name }) => name,
};

const sets: Kind<ObservableSet<unknown>, readonly unknown[]> = {
  recognises: isObservableSet,
  create: () => observable.set([], { deep: false }),
  read: (set) => [...set],
  write: (set, items) => set.replace(items),
  apply: (set, { type, oldValue, newValue }) => {
    if (type === "add") {
      set.add(newValue);
    } else if (type === "delete") {
      set.delete(oldValue);
    }
  },
  itemOf: ({ type, oldValue, newValue }) => (type === "add" ? newValue : oldValue),
};

const kinds: Readonly<Record<string, Kind>> = {
  "observable-box": boxes,
  "observable-array": lists,
  "observable-map": maps,
  "observable-set": sets,
};

/** Whether a state can be made of what a file holds. */
export const isSnapshot = (value: unknown): value is Snapshot =>
  isObject(value) &&
  hasTypedProperty(value, "type", isString) &&
  Object.hasOwn(kinds, value.type) &&
  (kinds[value.type] === boxes ||
    (hasTypedProperty(value, "value", Array.isArray) &&
      (kinds[value.type] !== maps || value.value.every(Array.isArray))));

const findKind = (state: PersistableState) => {
  const found = Object.entries(kinds).find(([, { recognises }]) => recognises(state));

  if (!found) {
    throw new TypeError("Only observable boxes, arrays, maps and sets can be persisted");
  }

  return { type: found[0], kind: found[1] };
};

export const getSnapshot = (state: PersistableState): Snapshot => {
  const { type, kind } = findKind(state);

  return { type, value: untracked(() => kind.read(state as never)) };
};

/** Leaves out what is not as expected. Gives nothing when that is the whole value. */
export const checkSnapshot = (
  { type, value }: Snapshot,
  isExpected: Predicate,
): Snapshot | undefined => {
  if (kinds[type] === boxes) {
    return isExpected(value) ? { type, value } : undefined;
  }

  const isEntryExpected = ([, item]: readonly unknown[]) => isExpected(item);

  return {
    type,
    value: (value as readonly never[]).filter(kinds[type] === maps ? isEntryExpected : isExpected),
  };
};

export const setStateToSnapshot = (state: PersistableState, snapshot: Snapshot): void => {
  const { type, kind } = findKind(state);

  if (type !== snapshot.type) {
    throw new TypeError(`Tried to fill an "${type}" with the value of an "${snapshot.type}"`);
  }

  runInAction(() => kind.write(state as never, snapshot.value as never));
};

export const applyChange = (state: PersistableState, change: Change): void =>
  runInAction(() => void findKind(state).kind.apply(state as never, change));

/** The item that a change concerns. A later change of the same item takes its place. */
export const getChangedItem = (state: PersistableState, change: Change): unknown =>
  findKind(state).kind.itemOf(change);

export const createState = (snapshot: Snapshot): PersistableState => {
  const kind = kinds[snapshot.type];

  if (!kind) {
    throw new TypeError(`Tried to change the value of an unknown "${snapshot.type}"`);
  }

  const state = kind.create();
  setStateToSnapshot(state, snapshot);

  return state;
};

/**
 * Whether a state makes observables of the objects that it is given. It doesn't tell, and the names of its
 * inner parts differ between builds of MobX, so whatever function it has is tried.
 */
export const isDeep = (state: PersistableState): boolean =>
  Object.values(_getAdministration(state)).some(
    (part) => isFunction(part) && isObservable(part({} as never)),
  );
