import type { ReactNode } from "react";
import { Div, Span } from "#ui/elements/elements.ts";
import { Radio } from "./radio.tsx";

/** A radio button with a title, and below it what the choice means. */
export const Choice = ({
  value,
  title,
  children,
}: {
  readonly value: unknown;
  readonly title: string;
  readonly children?: ReactNode;
}) => (
  <Radio
    value={value}
    alignTop
    label={
      <Div $flex={{ direction: "vertical", gap: "xxs" }}>
        <Span $color="textHighlight">{title}</Span>
        {children && <Span $font={{ size: "xs" }}>{children}</Span>}
      </Div>
    }
  />
);
