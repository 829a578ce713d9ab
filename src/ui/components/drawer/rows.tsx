import { Children, type ComponentProps, type ReactNode, useState } from "react";
import { Icon } from "#ui/components/icons/icon.tsx";
import { Badge } from "#ui/components/indicators/badge.tsx";
import { Button, Div, Span } from "#ui/elements/elements.ts";

// The details of an object are rows of names and values, in sections.

type DivProps = ComponentProps<typeof Div>;

const Row = (props: DivProps) => (
  <Div
    $flex={{ wrap: true }}
    $padding={{ vertical: "xs", right: "xs", left: "s" }}
    $backgroundColor="backgroundPrimary"
    $border={{ bottom: { width: "xxs", color: "grey60" }, exceptLast: true }}
    {...props}
  />
);

const nameProps = {
  $flexChild: "fixed",
  $width: "30%",
  // No word of a usual name is broken, and the icon of one that can be expanded stands clear of the value.
  $style: { minWidth: 108 },
  $padding: { right: "xs" },
} as const;

const Name = ({ children }: { readonly children?: ReactNode }) => (
  <Span {...nameProps} $font={{ forceWrap: true }}>
    {children}
  </Span>
);

const Value = ({
  labelsOnly,
  children,
  ...props
}: ComponentProps<typeof Span> & { readonly labelsOnly?: boolean | undefined }) => {
  const hasContent = Children.toArray(children).some((child) => child !== "");

  return (
    <Span
      $flexChild="shrinkable"
      $color="textHighlight"
      $font={{ forceWrap: true }}
      {...(labelsOnly && { $flex: { wrap: true, gap: "xs", verticalAlign: "top" } })}
      {...props}
    >
      {hasContent ? children : "—"}
    </Span>
  );
};

export type DrawerItemProps = DivProps & {
  readonly name?: ReactNode;
  /** Lays the value out as badges. */
  readonly labelsOnly?: boolean | undefined;
};

/** `<DrawerItem name="Namespace">{pod.getNs()}</DrawerItem>` */
export const DrawerItem = ({ name, labelsOnly, children, ...props }: DrawerItemProps) => (
  <Row {...props}>
    <Name>{name}</Name>
    <Value labelsOnly={labelsOnly}>{children}</Value>
  </Row>
);

export type ExpandableDrawerItemProps = Omit<DrawerItemProps, "onToggle"> & {
  /** Stands for the value until the user wants to see it. */
  readonly collapsedContent?: ReactNode;
  readonly isExpandable?: boolean | undefined;
  /** Shows the value below the name. */
  readonly fullWidthContent?: boolean | undefined;
  readonly buttonProps?: ComponentProps<typeof Button> | undefined;
  /** Without it, the row keeps by itself whether it is expanded. */
  readonly expanded?: boolean | undefined;
  readonly onToggle?: (() => void) | undefined;
};

/** A row whose name shows and hides the value. */
export const ExpandableDrawerItem = ({
  name,
  children,
  collapsedContent,
  isExpandable = true,
  fullWidthContent = false,
  labelsOnly,
  buttonProps,
  expanded,
  onToggle,
  ...props
}: ExpandableDrawerItemProps) => {
  const [isExpanded, setIsExpanded] = useState(false);
  const isShown = expanded ?? isExpanded;

  if (!isExpandable) {
    return (
      <DrawerItem name={name} labelsOnly={labelsOnly} {...props}>
        {children}
      </DrawerItem>
    );
  }

  return (
    <Row {...props}>
      <Button
        {...buttonProps}
        {...nameProps}
        aria-expanded={isShown}
        $textAlign="left"
        $flex={{ verticalAlign: "center", gap: "xxs" }}
        $style={{ ...nameProps.$style, alignSelf: "start" }}
        $onClick={() => {
          onToggle?.();
          setIsExpanded(!isShown);
        }}
      >
        {name}
        <Icon smallest material={isShown ? "unfold_less" : "unfold_more"} />
      </Button>
      <Value
        labelsOnly={labelsOnly && isShown}
        {...(fullWidthContent && isShown && { $flexChild: "fixed", $width: "full" })}
      >
        {isShown ? children : collapsedContent}
      </Value>
    </Row>
  );
};

export type DrawerItemLabelsProps = Omit<ExpandableDrawerItemProps, "name"> & {
  readonly name: string;
  readonly labels?: readonly string[] | Readonly<Record<string, string>> | null | undefined;
};

const longestShownLabels = 40;

/** A badge for each label, or their number where they would take too much room. */
export const DrawerItemLabels = ({ labels, name, ...props }: DrawerItemLabelsProps) => {
  if (!labels || typeof labels !== "object") {
    return null;
  }

  const texts: readonly string[] = Array.isArray(labels)
    ? labels
    : Object.entries(labels).map(([key, value]) => `${key}=${value}`);

  return texts.length === 0 ? null : (
    <ExpandableDrawerItem
      name={name}
      labelsOnly
      collapsedContent={`${texts.length} ${name}`}
      isExpandable={texts.length > 1 && texts.join(",").length > longestShownLabels}
      {...props}
    >
      {texts.map((text) => (
        <Badge key={text} label={text} title={text} />
      ))}
    </ExpandableDrawerItem>
  );
};

export const DrawerSubTitle = (props: DivProps) => (
  <Div $padding="s" $font={{ bold: true }} $color="textHighlight" {...props} />
);

export const DrawerSection = ({
  title,
  children,
  ...props
}: Omit<DivProps, "title"> & { readonly title?: ReactNode }) => (
  <Div $flex={{ direction: "vertical" }} {...props}>
    {title && (
      <DrawerSubTitle $padding={{ top: "s", horizontal: "s", bottom: "xxs" }}>
        {title}
      </DrawerSubTitle>
    )}
    <Div $padding={{ top: title ? "zero" : "xs", bottom: "xs", right: "xs", left: "s" }}>
      {children}
    </Div>
  </Div>
);

/** Takes the place of what a section has none of: "No revisions". */
export const NoItemsDetailItem = (props: DivProps) => (
  <Div $padding={{ vertical: "xs", right: "xs", left: "s" }} $color="textMuted" {...props} />
);

/** Stands above the rows that belong together. */
export const DrawerTitle = (props: DivProps) => (
  <Div
    $padding={{ vertical: "xs", horizontal: "s" }}
    $margin={{ top: "xs" }}
    $backgroundColor="grey70"
    $color="textHighlight"
    $font={{ bold: "600" }}
    {...props}
  />
);
