/*
 * Offers a heading, a row for buttons and the buttons themselves as injectable components, each
 * under an id of its own. They keep no state: which step comes next, and what a press does, is up
 * to the dialog that passes the props.
 */
import type { ComponentProps, ReactNode } from "react";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { Button, type ButtonProps } from "#ui/components/buttons/button.tsx";
import { Div, H2 } from "#ui/elements/elements.ts";

// What dialogs with several steps are built from.

export const Header = getInjectableComponent<{ readonly text: string }>({
  id: "modal-primitives-header",
  Component: ({ text }) => (
    <H2 $font={{ bold: true, uppercase: true }} $margin={{ top: "xl", bottom: "m" }}>
      {text}
    </H2>
  ),
});

export const ButtonArea = getInjectableComponent<{ readonly children?: ReactNode }>({
  id: "modal-primitives-button-area",
  // The free room goes between the children, so their order decides the sides: the first stands at
  // the left edge and the last at the right.
  Component: ({ children }) => (
    <Div $flex={{ horizontalAlign: "space-between", gap: "m" }} $margin={{ top: "xl" }}>
      {children}
    </Div>
  ),
});

export const NextButton = getInjectableComponent<
  Omit<ButtonProps, "disabled"> & {
    readonly disabled?: boolean | undefined;
    readonly tooltip?: ComponentProps<typeof Div>["$tooltip"];
    /** "Next" unless given. */
    readonly text?: string | undefined;
  }
>({
  id: "modal-primitives-next-button",
  // The props disabled and tooltip are renamed for the button. The others are spread last, so a
  // label among them would win over text.
  Component: ({ disabled, tooltip, waiting = false, text = "Next", ...props }) => (
    <Div>
      <Button
        primary
        label={text}
        waiting={waiting}
        $disabled={disabled}
        $tooltip={tooltip}
        {...props}
      />
    </Div>
  ),
});

export const CancelButton = getInjectableComponent<ButtonProps>({
  id: "modal-primitives-cancel-button",
  Component: (props) => (
    <Div>
      <Button label="Cancel" {...props} />
    </Div>
  ),
});

export const SecondaryButton = getInjectableComponent<Pick<ButtonProps, "label" | "onClick">>({
  id: "modal-primitives-secondary-button",
  // Passes on just these two props, so this button cannot be shown as waiting.
  Component: ({ label, onClick }) => (
    <Div>
      <Button label={label} onClick={onClick} />
    </Div>
  ),
});
