/*
 * Draws the parts of a modal and joins them into two ready layouts, one for general content and
 * one for a question with two answers. Nothing here keeps state, opens a layer or listens for
 * Escape. The caller renders a layout inside a dialog and hears of a press through callbacks, and
 * it is the caller who then takes the dialog away.
 */
import { type ComponentProps, type ReactElement, type ReactNode, use } from "react";
import {
  DangerButton,
  PlainButton,
  PrimaryButton,
} from "#ui/components/buttons/action-buttons.tsx";
import { Button, Div, Span } from "#ui/elements/elements.ts";
import { DialogTitleContext } from "./dialog-title.ts";

// What modals are built from. All of them take the props of elements, which win over their own.

type DivProps = ComponentProps<typeof Div>;

/** The panel, as large as its content. */
export const ModalContainer = (props: DivProps) => (
  <Div
    $flex={{ direction: "vertical" }}
    $backgroundColor="backgroundPrimary"
    $border={{ width: "xxs", color: "borderPrimary", radius: "ml" }}
    $width={{ max: "90%" }}
    $height={{ max: "90%" }}
    $overflow="hidden"
    {...props}
  />
);

/**
 * The × is a JSX child and so beats a children prop among those spread before it. Callers can
 * change the label and the looks, but not the sign.
 */
export const ModalCloseButton = (props: ComponentProps<typeof Button>) => (
  <Button
    aria-label="Close"
    $flexChild="fixed"
    $font={{ size: "xxl", lineHeight: "none" }}
    $color={{ normal: "textDefault", hover: "textHighlight" }}
    $cursor="pointer"
    {...props}
  >
    ×
  </Button>
);

/**
 * The title's span takes its id from the context that WindowDialog fills, and that dialog names
 * the same id as its label. A dialog should therefore hold only one header, or the id would occur
 * twice.
 */
export const ModalHeader = ({
  icon,
  onClose,
  children,
  ...props
}: DivProps & {
  /**
   * Stands outside the labelled span, so it adds nothing to the name of the dialog.
   */
  readonly icon?: ReactElement | undefined;
  /**
   * Without it there is no close button. It is called without arguments, so it does not get the
   * click event.
   */
  readonly onClose?: (() => void) | undefined;
}) => (
  <Div
    $flex={{ verticalAlign: "center", gap: "xs" }}
    $flexChild="fixed"
    $padding={{ vertical: "s", horizontal: "m" }}
    $backgroundColor="backgroundSecondary"
    $border={{ bottom: { width: "xxs", color: "grey60" } }}
    $color="textHighlight"
    $font={{ size: "s", bold: "600" }}
    {...props}
  >
    <Div
      $flexChild="shrinkable"
      $flex={{ horizontalAlign: "center", verticalAlign: "center", gap: "xs" }}
    >
      {icon}
      <Span id={use(DialogTitleContext)} $font={{ forceWrap: true }}>
        {children}
      </Span>
    </Div>
    {onClose && <ModalCloseButton onClick={() => onClose()} />}
  </Div>
);

/**
 * Takes the height that header and footer leave, and scrolls within it. The panel is at most 90%
 * high and hides what overflows, so content that could not shrink would push the footer out of
 * sight.
 */
export const ModalContent = (props: DivProps) => (
  <Div
    $style={{ flex: "1 1 auto", minHeight: 0 }}
    $padding="xl"
    $overflow="auto"
    $backgroundColor="backgroundPrimary"
    {...props}
  />
);

/** The buttons, of which the one that goes ahead comes last. */
export const ModalFooter = (props: DivProps) => (
  <Div
    $flex={{ horizontalAlign: "right", verticalAlign: "center", gap: "xs" }}
    $flexChild="fixed"
    $padding="s"
    $backgroundColor="backgroundSecondary"
    $border={{ top: { width: "xxs", color: "grey60" } }}
    {...props}
  />
);

/** A modal as most dialogs are: a title, some content, and below it a way out and a way ahead. */
export const TitledModal = ({
  title,
  width = 55,
  onClose,
  closeLabel = "Cancel",
  autoFocus = false,
  tools,
  action,
  ...content
}: Omit<DivProps, "title"> & {
  /**
   * The title attribute of the div is omitted from the props, so this one is free to be the
   * heading.
   */
  readonly title: ReactNode;
  /** In design units. */
  readonly width?: number;
  /**
   * Both the × in the header and the button in the footer call it.
   */
  readonly onClose: () => void;
  readonly closeLabel?: string;
  /** Begins on the button that closes it. */
  readonly autoFocus?: boolean;
  /** Buttons that leave it open. */
  readonly tools?: ReactNode;
  /** The button that goes ahead. */
  readonly action?: ReactNode;
}) => (
  <ModalContainer $style={{ width: `calc(var(--unit) * ${width})` }}>
    <ModalHeader onClose={onClose}>{title}</ModalHeader>
    <ModalContent {...content} />
    <ModalFooter>
      {tools && (
        <Div $flex={{ gap: "xs" }} $flexChild>
          {tools}
        </Div>
      )}
      <PlainButton autoFocus={autoFocus} $onClick={() => onClose()}>
        {closeLabel}
      </PlainButton>
      {action}
    </ModalFooter>
  </ModalContainer>
);

/**
 * Here the remaining props go to the panel, whereas TitledModal gives them to the content. They
 * come after the width, so a $style from the caller replaces the 55 units altogether. The header
 * gets no close button, which leaves the two answers.
 */
export const ConfirmationModal = ({
  title,
  confirmLabel,
  destructive = false,
  onConfirm,
  onCancel,
  children,
  ...props
}: Omit<DivProps, "title"> & {
  readonly title: string;
  readonly confirmLabel: string;
  readonly destructive?: boolean | undefined;
  readonly onConfirm: () => void;
  readonly onCancel: () => void;
}) => {
  // The capital letter matters, as JSX takes a lower-case name for an HTML tag.
  const ConfirmButton = destructive ? DangerButton : PrimaryButton;

  return (
    <ModalContainer $style={{ width: "calc(var(--unit) * 55)" }} {...props}>
      <ModalHeader>{title}</ModalHeader>
      <ModalContent>{children}</ModalContent>
      <ModalFooter>
        <PlainButton onClick={() => onCancel()}>Cancel</PlainButton>
        <ConfirmButton onClick={() => onConfirm()}>{confirmLabel}</ConfirmButton>
      </ModalFooter>
    </ModalContainer>
  );
};
