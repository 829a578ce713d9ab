import { Children, isValidElement, type ReactNode } from "react";

/** The plain text of what a component was given to show. What components write by themselves is not in it. */
export const getTextOf = (node: ReactNode): string => {
  if (typeof node === "string" || typeof node === "number") {
    return String(node);
  }

  if (isValidElement<{ readonly children?: ReactNode }>(node)) {
    return getTextOf(node.props.children);
  }

  return Array.isArray(node) ? Children.toArray(node).map(getTextOf).join("") : "";
};
