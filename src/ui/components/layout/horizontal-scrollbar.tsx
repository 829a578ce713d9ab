import type { ComponentProps } from "react";
import { Div } from "#ui/elements/elements.ts";

/** One line of contents without a scrollbar, which the mouse wheel moves sideways. */
export const HorizontalScrollbar = ({
  scrollbarsClassName,
  $className,
  ...props
}: ComponentProps<typeof Div> & { readonly scrollbarsClassName?: string | undefined }) => (
  <Div
    $overflow="hidden"
    onWheel={({ currentTarget, deltaX, deltaY }) => {
      currentTarget.scrollLeft += deltaX + deltaY;
    }}
    {...props}
    $className={[scrollbarsClassName, $className]}
  />
);
