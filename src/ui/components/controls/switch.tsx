/*
 * Renders a checkbox that looks and is announced as a switch, inside a label that makes its text
 * clickable as well. It keeps no state of its own: the input shows what checked says, a click
 * reports the wanted state through onChange, and the caller has to store it for the switch to stay
 * over. The classes on the label carry size, flatness and disabled state to the stylesheet.
 */
import { observer } from "mobx-react";
import type { ComponentProps, ReactNode } from "react";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { Input } from "#ui/elements/elements.ts";
import { isDisabled } from "#ui/elements/is-disabled.ts";

/**
 * The three omitted props come back below with other types. What remains goes to the input, not to
 * the label, and is spread first, so a caller can't replace the type or the role.
 */
export type SwitchProps = Omit<ComponentProps<typeof Input>, "checked" | "onChange" | "size"> & {
  /**
   * An object with get is read while the observer renders, so a change of a MobX value behind it
   * redraws the switch without the parent rendering again.
   */
  readonly checked: boolean | { readonly get: () => boolean };
  readonly onChange?: ((checked: boolean) => void) | undefined;
  /** The label. */
  readonly children?: ReactNode;
  readonly size?: "small" | "medium" | "large" | undefined;
  readonly flat?: boolean | undefined;
};

/** Turns something on and off: `<Switch checked={allowed} onChange={allow}>Allow telemetry</Switch>` */
export const Switch = getInjectableComponent<SwitchProps>({
  id: "switch",
  Component: observer(
    ({ checked, onChange, children, size = "medium", flat, $className, ...props }: SwitchProps) => (
      // biome-ignore lint/a11y/noLabelWithoutControl: the switch is in it
      <label
        className={`Switch ${size} ${flat ? "flat" : ""} ${isDisabled(props) ? "disabled" : ""}`}
      >
        {children}
        <Input
          {...props}
          type="checkbox"
          role="switch"
          $className={$className}
          checked={typeof checked === "boolean" ? checked : checked.get()}
          onChange={({ currentTarget }) => onChange?.(currentTarget.checked)}
        />
      </label>
    ),
  ),
});

/**
 * The sizes derive from --thumb. At 20px the track is 40px wide inside its padding, and the
 * checked thumb moves by 100% of its own width, 20px, which takes it exactly to the other end. The
 * box must stay content-box, or the 2px padding would eat into that path.
 */
export const switchStylesheet = asStylesheet({
  id: "ui/components/controls/switch.css",
  css: `
@layer components {
  .Switch {
    --thumb: 20px;
    --ring: 0px;
    display: flex;
    align-items: center;
    justify-content: space-between;
    gap: 2ch;
    color: inherit;
    cursor: pointer;
    user-select: none;

    &.small { --thumb: 12px; }
    &.large { --thumb: 28px; }
    &.flat.small { --thumb: 9px; }

    > input {
      flex: none;
      box-sizing: content-box;
      width: calc(var(--thumb) * 2);
      height: var(--thumb);
      padding: 2px;
      border-radius: var(--thumb);
      background: var(--grey25);
      appearance: none;
      cursor: inherit;
      transition: background 0.25s;

      &::before {
        display: block;
        width: var(--thumb);
        height: var(--thumb);
        border-radius: 50%;
        background: white;
        content: "";
        transition: translate 0.25s, box-shadow 0.15s;
      }

      &:checked { background: var(--colorSuccess); }
      &:checked::before { translate: 100%; }
      &:focus-visible { outline: 2px solid var(--colorInfo); outline-offset: 1px; }
    }

    &:not(.flat, .disabled):hover > input::before {
      box-shadow: 0 0 0 0.3rem color-mix(in srgb, var(--grey10) 15%, transparent);
    }

    &.flat > input {
      background: none;
      box-shadow: 0 0 0 2px var(--grey25);

      &::before { background: var(--grey25); }
      &:checked { box-shadow: 0 0 0 2px var(--colorSuccess); }
      &:checked::before { background: var(--colorSuccess); }
    }

    &.disabled {
      cursor: not-allowed;

      > input { opacity: 0.5; }
      > input::before { box-shadow: inset 0 0 4px rgb(0 0 0 / 0.4); }
    }
  }
}
`,
});
