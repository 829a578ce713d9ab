/*
 * Checks a value for being a React node, taking arrays item by item at every depth.
 */
import { isValidElement, type ReactNode } from "react";
import { isObject } from "#core/utilities/values/defined.ts";

export const isReactNode = (value: unknown): value is ReactNode =>
  Array.isArray(value) ? value.every(isReactNode) : !isObject(value) || isValidElement(value);
