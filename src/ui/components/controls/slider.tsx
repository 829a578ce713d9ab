/*
 * Draws a native range input over a filled track. The caller owns the number: a drag reports
 * through onChange, and the new value prop moves both the thumb and the fill. The component turns
 * that value into a share between min and max and hands it to the stylesheet as the custom
 * property --share, so the two must keep that name in common.
 */
import { type CSSProperties, useId } from "react";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { onEnter } from "#core/utilities/page/keyboard.ts";
import { pickTestAttributes } from "#core/utilities/page/test-attributes.ts";

export type SliderProps = {
  readonly value: number;
  readonly onChange: (value: number) => void;
  /** What the user sets it for. */
  readonly onEnter?: (() => void) | undefined;
  readonly min?: number | undefined;
  readonly max?: number | undefined;
  readonly step?: number | undefined;
  /** The values that the thumb snaps to. */
  readonly labels?:
    | readonly (number | { readonly value: number; readonly label: string })[]
    | undefined;
  readonly disabled?: boolean | undefined;
  readonly autoFocus?: boolean | undefined;
  readonly "aria-label"?: string | undefined;
  readonly [attribute: `data-${string}-test`]: unknown;
};

/** Lets the user drag a number between two others. */
export const Slider = ({
  value,
  onChange,
  onEnter: enter,
  min = 0,
  max = 100,
  step = 1,
  labels,
  disabled,
  autoFocus,
  ...props
}: SliderProps) => {
  // Ties the input to its datalist. The id has to differ between sliders on the same page, or one
  // would snap to the labels of another.
  const listId = useId();

  // With min 20, max 40 and value 30 the share is 10 / 20 = 0.5. When max equals min, the divisor
  // becomes 1, which avoids a division by zero.
  return (
    <>
      <input
        {...pickTestAttributes(props)}
        type="range"
        className="Slider"
        aria-label={props["aria-label"]}
        {...{ value, min, max, step, disabled, autoFocus }}
        {...(labels && { list: listId })}
        style={{ "--share": (value - min) / (max - min || 1) } as CSSProperties}
        onChange={({ currentTarget }) => onChange(currentTarget.valueAsNumber)}
        onKeyDown={enter && onEnter(enter)}
      />
      {labels && (
        <datalist id={listId}>
          {labels
            .map((label) =>
              typeof label === "number" ? { value: label, label: undefined } : label,
            )
            .map((option) => (
              <option key={option.value} {...option} />
            ))}
        </datalist>
      )}
    </>
  );
};

/**
 * The thumb is 1rem wide, so its centre travels from 0.5rem to 100% - 0.5rem, and --filled follows
 * the same path. The top margin centres it on the track: (0.125 - 1) / 2 = -0.4375rem.
 */
export const sliderStylesheet = asStylesheet({
  id: "ui/components/controls/slider.css",
  css: `
.Slider {
  width: 100%;
  height: 1rem;
  appearance: none;
  cursor: pointer;

  /* The thumb is centred on the end of what is filled. */
  --filled: calc(0.5rem + (100% - 1rem) * var(--share));

  &::-webkit-slider-runnable-track {
    height: 0.125rem;
    background: linear-gradient(to right, var(--primary) var(--filled), var(--grey25) var(--filled));
  }

  &::-webkit-slider-thumb {
    width: 1rem;
    height: 1rem;
    margin-top: -0.4375rem;
    border-radius: 50%;
    background: var(--primary);
    appearance: none;
  }

  &:disabled { opacity: 0.5; cursor: default; }
}
`,
});
