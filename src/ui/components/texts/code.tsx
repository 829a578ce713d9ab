import type { ComponentProps } from "react";
import { Code as CodeElement } from "#ui/elements/elements.ts";

/** A block of code, or of what a program has printed. */
export const Code = ({ $className, ...props }: ComponentProps<typeof CodeElement>) => (
  <CodeElement {...props} $className={["block", $className]} />
);
