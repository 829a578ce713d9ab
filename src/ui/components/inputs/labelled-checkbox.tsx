/*
 * Puts a text beside a `Checkbox` and ties the two together: the box gets its accessible name from
 * the text, and a click on the text is passed on to the box, whose own handler then runs.
 */
import { useId, useRef } from "react";
import { Div, Span } from "#ui/elements/elements.ts";
import { Checkbox, type CheckboxProps } from "./checkbox.tsx";

/** A check box that a click on its label reaches as well. */
export const LabelledCheckbox = ({
  label,
  ...props
}: CheckboxProps & { readonly label: string }) => {
  const labelId = useId();
  const checkbox = useRef<HTMLDivElement>(null);

  return (
    <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
      <Checkbox ref={checkbox} aria-labelledby={labelId} {...props} />
      <Span id={labelId} $style={{ cursor: "default" }} onClick={() => checkbox.current?.click()}>
        {label}
      </Span>
    </Div>
  );
};
