/*
 * Draws a framed list whose rows are either plain entries or options to pick from. The list and
 * its rows have separate `choice` props that must be used together: the list's gives the radio
 * group and its label, a row's gives the radio inside it. Nothing is remembered here; the caller
 * says which row is selected and changes that in `onSelect`. Children are flattened first, which
 * drops null and false, so a row left out by a condition leaves no stray dividing line.
 */
import { Children, type ComponentProps, Fragment, type ReactNode } from "react";
import { Heading } from "#ui/components/layout/headings.tsx";
import { takesClicksAround } from "#ui/elements/clicks-around.ts";
import { ClickableDiv, Div } from "#ui/elements/elements.ts";

type DivProps = ComponentProps<typeof Div>;

/**
 * Only the picture of a radio button, hidden from screen readers because the row states the same
 * by its role and `aria-checked`. Selection goes before availability: a selected option that can't
 * be picked is still green.
 */
const Dot = ({ selected, enabled }: { readonly selected: boolean; readonly enabled: boolean }) => (
  <Div
    aria-hidden
    $flexChild="fixed"
    $flex={{ verticalAlign: "center", horizontalAlign: "center" }}
    $size="m"
    $border={{
      width: "xxs",
      radius: "50",
      color: selected ? "success" : enabled ? "grey25" : "grey30",
    }}
  >
    {selected && <Div $size="xs" $border={{ radius: "50" }} $backgroundColor="success" />}
  </Div>
);

export type OptionListRowProps = Omit<ComponentProps<typeof ClickableDiv>, "name"> & {
  /** Makes the row an option of its list. Without `onSelect`, it can't be picked. */
  readonly choice?:
    | { readonly selected: boolean; readonly onSelect?: (() => void) | undefined }
    | undefined;
  readonly icon?: ReactNode;
  readonly name: ReactNode;
  readonly detail?: ReactNode;
  readonly trailing?: ReactNode;
};

/**
 * The radio role and the click sit on the inner element, which holds icon, name and detail.
 * `trailing` and `children` stand beside it, so a click on a button there doesn't bubble into
 * `onSelect`. The hover colour appears only if the row can be picked. Other props go to the outer
 * element, after the defaults, and can replace them.
 */
const Row = ({ choice, icon, name, detail, trailing, children, ...props }: OptionListRowProps) => (
  <ClickableDiv
    $relative
    $flex={{ verticalAlign: "center", horizontalAlign: "space-between", gap: "s", wrap: true }}
    $padding={{ vertical: "xs", horizontal: "s" }}
    $backgroundColor={{ hover: choice?.onSelect && "grey70" }}
    {...props}
  >
    <ClickableDiv
      $flexChild="shrinkable"
      $flex={{ verticalAlign: "center", gap: "s" }}
      {...(choice && {
        role: "radio",
        "aria-checked": choice.selected,
        "aria-disabled": choice.onSelect ? undefined : true,
      })}
      {...(choice?.onSelect && { $onClick: choice.onSelect, $className: takesClicksAround })}
    >
      {choice && <Dot selected={choice.selected} enabled={choice.onSelect !== undefined} />}
      {icon}
      <Div $flexChild="shrinkable" $flex={{ direction: "vertical", gap: "4xs" }}>
        <Div $color="textHighlight">{name}</Div>
        {detail && (
          <Div $font={{ size: "xs" }} $color="textMuted">
            {detail}
          </Div>
        )}
      </Div>
    </ClickableDiv>
    {trailing && <Div $relative>{trailing}</Div>}
    {children}
  </ClickableDiv>
);

/** A list of things, or of options of which the user picks one: `choice={{ label: "AI tool" }}` */
export const OptionList = Object.assign(
  ({
    choice,
    children,
    ...props
  }: DivProps & { readonly choice?: { readonly label: string } | undefined }) => (
    <Div
      $flex={{ direction: "vertical" }}
      $border={{ width: "xxs", color: "borderPrimary", radius: "m" }}
      $backgroundColor="backgroundSecondary"
      $overflow="hidden"
      {...(choice && { role: "radiogroup", "aria-label": choice.label })}
      {...props}
    >
      {Children.toArray(children).map((child, position) => (
        <Fragment key={position}>
          {position > 0 && <Div $border={{ top: { width: "xxs", color: "grey60" } }} />}
          {child}
        </Fragment>
      ))}
    </Div>
  ),
  {
    Row,
    // A small heading to be put among the rows. It counts as a child like them, so it is set off
    // by dividing lines too.
    Heading: (props: DivProps) => (
      <Heading.Subsection
        $font={{ size: "xs", bold: true, uppercase: true }}
        $color="textMuted"
        $style={{ letterSpacing: "0.04em" }}
        {...props}
      />
    ),
  },
);
