/*
 * Frames one part of a space's page: a heading with optional tools beside it, an optional hint,
 * and the content below.
 */
import type { ReactNode } from "react";
import { Heading } from "#ui/components/layout/headings.tsx";
import { Div, P } from "#ui/elements/elements.ts";

/** A part of the view of a space. */
export const Section = ({
  id,
  title,
  hint,
  tools,
  children,
}: {
  /**
   * Becomes the id of the element, so it has to be unique on the page.
   */
  readonly id: string;
  /**
   * Serves as the visible heading and as the name of the region for screen readers.
   */
  readonly title: string;
  /**
   * Without a hint its paragraph is left out, so no empty gap remains.
   */
  readonly hint?: string;
  /** Buttons beside the title. */
  readonly tools?: ReactNode;
  readonly children: ReactNode;
}) => (
  <Div id={id} role="region" aria-label={title} $flex={{ direction: "vertical", gap: "m" }}>
    <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
      <Heading $flexChild>{title}</Heading>
      {tools}
    </Div>
    {hint && <P $font={{ size: "s", lineHeight: "normal" }}>{hint}</P>}
    {children}
  </Div>
);
