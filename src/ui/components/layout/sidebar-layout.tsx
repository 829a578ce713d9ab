/*
 * Arranges a page as a header above two columns, a body that can shrink and a sidebar of fixed
 * width, which scroll separately. Sections with a heading and rows of label and value are the
 * parts to fill a sidebar with. Further props are spread after the defaults, so a caller can
 * override the outer layout of each part.
 */
import { type ComponentProps, type ReactNode, useState } from "react";
import { ExpandMoreIcon, KeyboardArrowRightIcon } from "#ui/components/icons/named-icons.tsx";
import { ClickableDiv, Div, Span } from "#ui/elements/elements.ts";
import { Heading } from "./headings.tsx";

type DivProps = ComponentProps<typeof Div>;

/** A page about one thing: what it is beside its facts. */
export const SidebarLayout = ({
  header,
  sidebar,
  body,
  ...props
}: DivProps & {
  readonly header?: ReactNode;
  readonly sidebar?: ReactNode;
  readonly body?: ReactNode;
}) => (
  <Div $flex={{ direction: "vertical" }} $height="full" {...props}>
    {header}
    <Div $flex={{ gap: "xl" }} $flexChild="shrinkable">
      <Div $flexChild="shrinkable" $overflow={{ y: "auto" }}>
        {body}
      </Div>
      <Div
        $flex={{ direction: "vertical", gap: "l" }}
        $flexChild="fixed"
        $style={{ width: "calc(var(--unit) * 30)" }}
        $overflow={{ y: "auto" }}
      >
        {sidebar}
      </Div>
    </Div>
  </Div>
);

/** Some facts that belong together. */
export const SidebarSection = ({
  title,
  collapsible = false,
  children,
  ...props
}: Omit<DivProps, "title"> & {
  /**
   * Takes the place of the div's own `title` attribute, which is a plain string, so that the
   * heading can be any node.
   */
  readonly title: ReactNode;
  readonly collapsible?: boolean | undefined;
}) => {
  // Starts unfolded and is kept per section, until that unmounts. Folding unmounts the children
  // too, so state inside them is lost.
  const [isCollapsed, setIsCollapsed] = useState(false);
  const Arrow = isCollapsed ? KeyboardArrowRightIcon : ExpandMoreIcon;

  return (
    <Div $flex={{ direction: "vertical", gap: "xs" }} {...props}>
      {collapsible ? (
        <ClickableDiv
          aria-expanded={!isCollapsed}
          $flex={{ verticalAlign: "center", gap: "xxs" }}
          $onClick={() => setIsCollapsed(!isCollapsed)}
        >
          <Heading.Subsection>{title}</Heading.Subsection>
          <Arrow $size="m" />
        </ClickableDiv>
      ) : (
        <Heading.Subsection>{title}</Heading.Subsection>
      )}
      {!isCollapsed && children}
    </Div>
  );
};

/**
 * The label keeps its width, and a long value wraps in what is left.
 */
export const SidebarFact = ({
  label,
  children,
  ...props
}: DivProps & { readonly label: ReactNode }) => (
  <Div $flex={{ horizontalAlign: "space-between", gap: "s" }} {...props}>
    <Span $flexChild="fixed">{label}</Span>
    <Span $color="textHighlight" $textAlign="right" $font={{ forceWrap: true }}>
      {children}
    </Span>
  </Div>
);
