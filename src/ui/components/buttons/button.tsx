/*
 * Draws a push button whose looks are boolean properties, and a variant that shows a waiting state
 * while its click handler works. `Button` turns each look that is set into a class name, which the
 * stylesheet below gives its appearance. `AsyncButton` only adds the `waiting` look and passes
 * everything else on to `Button`.
 */
import { type ComponentProps, type MouseEvent, type ReactNode, useCallback, useState } from "react";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { getBackgroundOfWhite, getReadableText } from "#core/utilities/texts/readable-colors.ts";
import { Button as ButtonElement } from "#ui/elements/elements.ts";

/**
 * The source of both the property types and the class names: a new look needs an entry here and a
 * rule of the same name in the stylesheet.
 */
const looks = [
  "primary",
  "accent",
  "light",
  "plain",
  "outlined",
  "big",
  "round",
  "fill",
  "active",
  "waiting",
] as const;

type Look = (typeof looks)[number];

export type ButtonProps = ComponentProps<typeof ButtonElement> & {
  readonly [Name in Look]?: boolean | undefined;
} & {
  /** Stands before the children. */
  readonly label?: ReactNode;
  readonly hidden?: boolean | undefined;
};

/** The push button of forms and dialogs: `<Button primary label="Save" $onClick={save} />` */
export const Button = ({ label, hidden, $className, children, ...props }: ButtonProps) => {
  // Leaves nothing in the document, unlike the HTML attribute of the same name.
  if (hidden) {
    return null;
  }

  const elementProps: Record<string, unknown> = { ...props };

  // Looks are no attributes of an HTML button, so they are taken out of a copy. The untouched
  // `props` are still needed for the class names below.
  for (const look of looks) {
    delete elementProps[look];
  }

  return (
    <ButtonElement
      {...elementProps}
      $className={["Button", $className, looks.filter((look) => props[look])]}
    >
      {label}
      {children}
    </ButtonElement>
  );
};

export type AsyncButtonProps = Omit<ButtonProps, "onClick"> & {
  /** Reports its own failures: after a rejection the button goes on waiting. */
  readonly onClick: (event: MouseEvent<HTMLButtonElement>) => unknown;
};

/** A button that shows that it is at work until the promise of its click is fulfilled. */
export const AsyncButton = ({ onClick, ...props }: AsyncButtonProps) => {
  const [waiting, setWaiting] = useState(false);

  // Sets the look before the handler is called, so it also covers a handler that returns no
  // promise, if only briefly.
  const click = useCallback(
    async (event: MouseEvent<HTMLButtonElement>) => {
      setWaiting(true);
      await onClick(event);
      setWaiting(false);
    },
    [onClick],
  );

  // A `waiting` given by the caller comes later and wins over the button's own state, while
  // `onClick` stands last so that the wrapped handler is the one that stays.
  return <Button waiting={waiting} {...props} onClick={click} />;
};

/**
 * The `::before` sheen is turned about the top left corner until it lies above the button, where
 * `overflow: hidden` clips it; pressing swings it into view. The `waiting` look stops pointer
 * clicks and runs a bar across in 1.5 s. Its last two keyframes are equal, so the bar rests for
 * the final quarter, about 0.4 s, before starting again.
 */
export const buttonStylesheet = asStylesheet({
  id: "ui/components/buttons/button.css",
  css: `
@layer components {
  .Button {
    position: relative;
    flex-shrink: 0;
    overflow: hidden;
    padding: 7px 12px;
    border-radius: var(--border-radius);
    background: var(--buttonDefaultBackground);
    color: white;
    font-family: var(--font-primary);
    font-size: var(--font-size);
    line-height: 1;
    text-align: center;
    text-decoration: none;
    cursor: pointer;
    user-select: none;

    &.primary { background: ${getBackgroundOfWhite("var(--buttonPrimaryBackground)")}; }
    &.accent { background: ${getBackgroundOfWhite("var(--buttonAccentBackground)")}; }
    &.light { background-color: var(--buttonLightBackground); color: #505050; }

    &.plain {
      background: transparent;
      box-shadow: none;
      color: inherit;

      &:disabled { background: none; opacity: 0.5; }
    }

    &.outlined {
      background: transparent;
      color: inherit;

      &.active { box-shadow: inset 0 0 0 1px; }
    }

    &.big { padding: 0.75em 1em; border-radius: 50px; font-size: 17.6px; }
    &.round { padding: 0.7em; border-radius: 50%; }
    &.fill { width: 100%; height: 100%; }

    &:disabled, form:not([novalidate]):invalid &[type="submit"]:not(.active) { opacity: 0.5; cursor: default; }

    form:not([novalidate]):invalid &[type="submit"]:not(.active, [data-target-id]) { pointer-events: none; }

    &:focus-visible:not(:active) {
      outline: 0;
      box-shadow: inset 0 0 0 2px rgb(255 255 255 / 0.5);
      transition: box-shadow 350ms;
    }

    &.plain:is(.active, :focus-visible:not(:active)) {
      box-shadow: inset 0 0 0 1px;
      color: ${getReadableText("var(--buttonPrimaryBackground)")};
    }

    &::before {
      position: absolute;
      inset: 0;
      background: rgb(255 255 255 / 0.15);
      content: "";
      transform: rotate(-90deg);
      transform-origin: 0 0;
      pointer-events: none;
    }

    &:active::before { transform: none; transition: transform 150ms; }

    &.waiting {
      pointer-events: none;

      &::after {
        position: absolute;
        top: 0;
        left: 0;
        width: 0;
        height: 100%;
        background: rgb(255 255 255 / 0.15);
        content: "";
        animation: waiting 1.5s linear infinite;
      }
    }
  }
}

@keyframes waiting {
  0% { left: 0; width: 0; }
  50% { left: 25%; width: 75%; }
  75% { left: 100%; width: 0; }
  100% { left: 100%; width: 0; }
}
`,
});
