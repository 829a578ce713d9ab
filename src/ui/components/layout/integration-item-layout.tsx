/*
 * Lays out a bordered card with icon, title, description, status and actions in a row that can
 * wrap, and details below it. The two table components are made for the status and details slots.
 * They share no state: the caller keeps isExpanded and passes it to both, so that the arrow and
 * the table agree.
 */
import type { ComponentProps, ComponentType, ReactNode } from "react";
import {
  ExpandMoreIcon,
  KeyboardArrowRightIcon,
  type NamedIconProps,
} from "#ui/components/icons/named-icons.tsx";
import { ClickableDiv, Div } from "#ui/elements/elements.ts";
import { Heading } from "./headings.tsx";

type DivProps = ComponentProps<typeof Div>;

/** Something that the user connects with, and what he is connected with already. */
export const IntegrationItemLayout = ({
  title,
  Icon,
  description,
  status,
  details,
  actions,
  ...props
}: Omit<DivProps, "title"> & {
  readonly title: ReactNode;
  /**
   * Given as a component and not as an element, because the layout sets its size.
   */
  readonly Icon?: ComponentType<NamedIconProps> | undefined;
  readonly description?: ReactNode;
  readonly status?: ReactNode;
  /** Stands below the rest. */
  readonly details?: ReactNode;
  readonly actions?: ReactNode;
}) => (
  <Div
    $flex={{ direction: "vertical" }}
    $border={{ width: "xxs", color: "borderPrimary", radius: "m" }}
    $backgroundColor="backgroundPrimary"
    {...props}
  >
    <Div $flex={{ verticalAlign: "center", gap: "m", wrap: true }} $padding="m">
      {Icon && <Icon $size="3xl" />}
      <Div
        $flex={{ direction: "vertical", gap: "xxs" }}
        $flexChild="shrinkable"
        // With less than this, what one can do moves below.
        $style={{ minWidth: "16em" }}
      >
        <Heading.Subsection>{title}</Heading.Subsection>
        <Div $font={{ size: "xs", lineHeight: "normal" }}>{description}</Div>
        {status}
      </Div>
      {actions}
    </Div>
    {details}
  </Div>
);

/** How many there are already, which shows and hides them. */
export const IntegrationItemTableStatus = ({
  isExpanded,
  onToggle,
  children,
  ...props
}: Omit<ComponentProps<typeof ClickableDiv>, "onToggle"> & {
  readonly isExpanded: boolean;
  /**
   * Called without the click event. The arrow turns only once the caller passes a changed
   * isExpanded.
   */
  readonly onToggle: () => void;
}) => {
  const Arrow = isExpanded ? ExpandMoreIcon : KeyboardArrowRightIcon;

  // Props come last, so an $onClick among them would replace the one that calls onToggle.
  return (
    <ClickableDiv
      aria-expanded={isExpanded}
      $flex={{ verticalAlign: "center", gap: "xxs" }}
      $color="textHighlight"
      $font={{ size: "xs" }}
      $onClick={() => onToggle()}
      {...props}
    >
      <Arrow $size="m" />
      {children}
    </ClickableDiv>
  );
};

/**
 * When collapsed it renders nothing, so its children are unmounted and lose their own state.
 */
export const IntegrationItemTableDetails = ({
  isExpanded,
  ...props
}: DivProps & { readonly isExpanded: boolean }) =>
  isExpanded && <Div $border={{ top: { width: "xxs", color: "grey60" } }} {...props} />;
