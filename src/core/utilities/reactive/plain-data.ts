import { cloneDeepWith } from "es-toolkit";
import { isObservable, observable, toJS as observableToJS } from "mobx";
import { isObject } from "#core/utilities/values/defined.ts";

/** A copy made of plain records, lists, maps and sets. Instances of classes stay the same objects. */
export const toJS = <Value>(value: Value): Value =>
  observableToJS(isObject(value) && !isObservable(value) ? observable.box(value).get() : value);

/** A copy that shares nothing with the value, be it plain or observable. */
export const cloneDeeply = <Value>(value: Value): Value =>
  cloneDeepWith(value, (part) =>
    isObservable(part) ? cloneDeeply(observableToJS(part)) : undefined,
  );
