import type { ReactNode } from "react";
import { Radio } from "#ui/components/controls/radio.tsx";
import { Div, Span } from "#ui/elements/elements.ts";

/** One of the ways ahead, and for whom it is. */
export const Choice = ({
  value,
  title,
  children,
}: {
  readonly value: string;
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
