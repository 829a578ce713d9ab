/*
 * Draws a row of numbered points joined by lines, with the current step highlighted and the
 * earlier ones marked as done. The component holds no state: it derives the classes from the step
 * prop, and the stylesheet colours points, lines and titles by them.
 */
import { clamp } from "es-toolkit";
import type { ComponentProps } from "react";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { cssNames } from "#core/utilities/texts/css-names.ts";

export type StepperProps = ComponentProps<"div"> & {
  readonly steps: readonly { readonly title: string }[];
  /** The current one. The first is 1. */
  readonly step: number;
};

/** Shows how far the user has come in a task of several steps. */
export const Stepper = ({ steps, step, className, ...props }: StepperProps) => {
  // Keeps the mark on a real step: of three steps, 0 counts as 1 and 7 as 3. The last step can
  // therefore be active but not done.
  const current = clamp(step, 1, steps.length);

  return (
    <div {...props} className={cssNames("Stepper", className)}>
      {steps.map(({ title }, position) => (
        <div
          key={position}
          className={cssNames("step", {
            done: position + 1 < current,
            active: position + 1 === current,
          })}
          aria-current={position + 1 === current ? "step" : undefined}
        >
          {position + 1 < steps.length && <div className="line" />}
          <div className="point">{position + 1}</div>
          <div className="title">{title}</div>
        </div>
      ))}
    </div>
  );
};

/**
 * A line starts at the middle of its own step and is as wide as the step, so it ends at the middle
 * of the next. At 9px from the top and 2px high, it runs through the centre of the 20px points,
 * which are positioned too and cover its ends.
 */
export const stepperStylesheet = asStylesheet({
  id: "ui/components/controls/stepper.css",
  css: `
.Stepper {
  display: flex;

  .step {
    position: relative;
    flex: 1;
    text-align: center;
  }

  .line {
    position: absolute;
    top: 9px;
    left: 50%;
    width: 100%;
    height: 2px;
    background: var(--grey30);
  }

  .point {
    position: relative;
    width: 20px;
    margin: 0 auto 4px;
    border-radius: 50%;
    background: var(--grey30);
    color: var(--textColorAccent);
    font-size: var(--font-size-small);
    line-height: 20px;
  }

  :is(.done, .active) > .point { background: var(--buttonPrimaryBackground); color: white; }
  .done > .line { background: var(--buttonPrimaryBackground); }
  .active > .title { color: var(--textColorAccent); }
}
`,
});
