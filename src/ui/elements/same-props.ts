import { isObservable } from "mobx";
import { isObject } from "#core/utilities/values/defined.ts";
import type { Props } from "./plugin.ts";

/** Children and references pass plugins by. */
export const concernsPlugins = (name: string): boolean =>
  name !== "children" && name !== "ref" && name !== "$ref";

/** Whether a prop is a record or list that may change while the element is given the same one. */
export const hasObservable = (props: Props): boolean => {
  for (const name in props) {
    if (concernsPlugins(name) && isObject(props[name]) && isObservable(props[name])) {
      return true;
    }
  }

  return false;
};

/**
 * Whether plugins would make the same of two sets of props. Plain objects and lists are compared by what
 * they hold, as components write them anew at every rendering: `$flex={{ direction: "vertical" }}`.
 */
export const areSameForPlugins = (one: Props, other: Props): boolean => {
  for (const name in one) {
    if (concernsPlugins(name) && !isSame(one[name], other[name])) {
      return false;
    }
  }

  return hasNoFurther(one, other);
};

const isSame = (one: unknown, other: unknown) =>
  one === other || (isPlain(one) && isPlain(other) && haveSameFields(one, other));

const haveSameFields = (one: Props, other: Props) => {
  for (const name in one) {
    if (one[name] !== other[name]) {
      return false;
    }
  }

  return hasNoFurther(one, other);
};

const hasNoFurther = (one: Props, other: Props) => {
  for (const name in other) {
    if (!(name in one)) {
      return false;
    }
  }

  return true;
};

const isPlain = (value: unknown): value is Props =>
  isObject(value) &&
  (value.constructor === Object || value.constructor === Array) &&
  !isObservable(value);
