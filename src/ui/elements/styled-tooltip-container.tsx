/*
 * Draws the box of a tooltip as a `StyledDiv` with preset props, plus one class for the rest.
 * Props of the caller are spread last and replace the presets, but its `$className` is joined to
 * the tooltip's class.
 */
import type { ComponentProps } from "react";
import { getPluginStyles } from "./plugin-styles.ts";
import { StyledDiv } from "./styled-div.ts";

/**
 * The nested block takes back what browsers give an open popover, such as a border, centring
 * margins and a text colour of its own.
 */
const { classes, stylesheet } = getPluginStyles("tooltip", {
  tooltip: `
    top: 0;
    left: 0;
    width: max-content;
    max-width: min(600px, 100vw);
    z-index: 10000;
    overflow-wrap: break-word;
    /* On dark backgrounds, its shadow alone does not tell where it ends. */
    outline: 1px solid var(--grey30);
    /* What lies below it is within reach. */
    pointer-events: none;

    &:popover-open {
      inset: auto;
      height: auto;
      margin: 0;
      border-style: none;
      overflow: visible;
      color: inherit;
    }`,
});

export const tooltipStylesheet = stylesheet;

/** The box of tooltips, also for what is shown as `$floating`. */
export const StyledTooltipContainer = ({
  $className,
  ...props
}: ComponentProps<typeof StyledDiv>) => (
  <StyledDiv
    $padding
    $backgroundColor="backgroundSecondary"
    $border={{ radius: true }}
    $font={{ size: "s" }}
    $boxShadow
    $noPointerEvents
    $absolute
    $className={[classes.tooltip, $className]}
    {...props}
  />
);
