/*
 * Turns a value within a range into a percentage and draws a line of that width.
 */
import type { ComponentProps } from "react";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { Div } from "#ui/elements/elements.ts";

export type LineProgressProps = ComponentProps<typeof Div> & {
  readonly value: number;
  readonly min?: number | undefined;
  readonly max?: number | undefined;
  /** The decimals of the percentage. */
  readonly precise?: number | undefined;
};

/** How much of something is used up. */
export const LineProgress = ({
  value,
  min = 0,
  max = 100,
  precise = 2,
  $className,
  children,
  ...props
}: LineProgressProps) => {
  // An empty range counts as full, which avoids dividing by zero. A value of 30 between 20 and 60
  // gives 10 / 40 = 0.25.
  const share = max === min ? 1 : (value - min) / (max - min);
  // Values above max stop at 100. The result is text, "25.00" for 0.25 with two decimals, and
  // serves both the width and the test attribute.
  const percentage = Math.min(100, share * 100).toFixed(precise);

  return (
    <Div {...props} $className={["LineProgress", $className]} data-line-progress-test={percentage}>
      <div className="line" style={{ width: `${percentage}%` }} />
      {children}
    </Div>
  );
};

export const lineProgressStylesheet = asStylesheet({
  id: "ui/components/indicators/line-progress.css",
  css: `
@layer components {
  .LineProgress {
    height: 3px;
    overflow: hidden;
    border-radius: 2px;
    background: var(--lineProgressBackground);

    > .line { height: 100%; border-radius: inherit; background: currentcolor; transition: width 250ms; }
  }
}
`,
});
