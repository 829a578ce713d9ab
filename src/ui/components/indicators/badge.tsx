/*
 * Shows a short label in one line, cut off with an ellipsis where the place is too narrow, and
 * lets a click unfold it. The mouse entering measures the text, the result decides whether there
 * is a click handler, and the click switches a class that lets the text wrap.
 */
import { type ComponentProps, type ReactNode, useState } from "react";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { getBackgroundOfWhite } from "#core/utilities/texts/readable-colors.ts";
import { ClickableDiv } from "#ui/elements/elements.ts";

export type BadgeProps = ComponentProps<typeof ClickableDiv> & {
  readonly label?: ReactNode;
  readonly small?: boolean | undefined;
  /** Whether a click shows a text that is too long for its place. */
  readonly expandable?: boolean | undefined;
};

/** Marks a status, a label or a count. */
export const Badge = ({
  label,
  small,
  expandable = true,
  $className,
  children,
  ...props
}: BadgeProps) => {
  // Also keeps the click handler in place: unfolded text wraps and may no longer count as cut, yet
  // a second click has to fold it again.
  const [isExpanded, setIsExpanded] = useState(false);
  // Stays false until the mouse first enters, so nothing is measured during rendering.
  const [isCut, setIsCut] = useState(false);

  return (
    <ClickableDiv
      $textSelectable
      onMouseEnter={({ currentTarget }) => setIsCut(isOverflowing(currentTarget))}
      {...(expandable && (isCut || isExpanded) && { $onClick: () => setIsExpanded(!isExpanded) })}
      {...props}
      $className={["Badge", { small, expanded: isExpanded }, $className]}
    >
      {label}
      {children}
    </ClickableDiv>
  );
};

/**
 * Text of 180 pixels in a place of 120 is cut; equal widths are not.
 */
const isOverflowing = ({ scrollWidth, clientWidth }: Element) => scrollWidth > clientWidth;

/** Marks what the user has not seen in earlier versions. */
export const NewBadge = (props: BadgeProps) => (
  <Badge
    small
    label="New"
    $color="white"
    $style={{ background: getBackgroundOfWhite("var(--primary)") }}
    {...props}
  />
);

export const badgeStylesheet = asStylesheet({
  id: "ui/components/indicators/badge.css",
  css: `
@layer components {
  .Badge {
    display: inline-block;
    max-width: 100%;
    /* Unlike "hidden", it leaves the text on the line of what stands around it. */
    overflow: clip;
    padding: 2px 6px;
    border-radius: 4px;
    background: color-mix(in srgb, var(--textColorPrimary) 15%, transparent);
    color: var(--textColorAccent);
    font-size: var(--font-size-small);
    line-height: 1.35;
    text-overflow: ellipsis;
    white-space: nowrap;
    vertical-align: middle;

    &.small { padding: 0 4px; font-size: 10px; line-height: 1.5; }
    &.expanded { white-space: normal; word-break: break-word; }
  }
}
`,
});
