import { type ComponentProps, type ComponentType, useRef } from "react";
import { getBackgroundOfWhite } from "#core/utilities/texts/readable-colors.ts";
import { isPromiseLike } from "#core/utilities/values/guards.ts";
import { MoreVerticalIcon, type NamedIconProps } from "#ui/components/icons/named-icons.tsx";
import { Button } from "#ui/elements/elements.ts";

export type ActionButtonProps = ComponentProps<typeof Button> & {
  /** Stands before the text. */
  readonly Icon?: ComponentType<NamedIconProps> | undefined;
};

/** An action that is under way takes no second click: what it makes would be there already. */
const useOneAtATime = (act: ActionButtonProps["$onClick"]): ActionButtonProps["$onClick"] => {
  const isUnderWay = useRef(false);

  return (
    act &&
    ((details) => {
      if (isUnderWay.current) {
        return undefined;
      }

      const outcome = act(details);

      if (isPromiseLike(outcome)) {
        const end = () => {
          isUnderWay.current = false;
        };
        isUnderWay.current = true;
        outcome.then(end, end);
      }

      return outcome;
    })
  );
};

const getActionButton =
  (look: ComponentProps<typeof Button>) =>
  ({ Icon, children, $onClick, ...props }: ActionButtonProps) => (
    <Button
      $flex={{ verticalAlign: "center", horizontalAlign: "center", gap: "xxs" }}
      $flexChild="fixed"
      $height="3xl"
      $padding={{ horizontal: "s" }}
      $border={{ radius: "m" }}
      $font={{ size: "s", noWrap: true }}
      $color="white"
      {...look}
      {...props}
      $onClick={useOneAtATime($onClick)}
    >
      {Icon && <Icon $size="l" />}
      {children}
    </Button>
  );

/** The one main action of a form or view. */
export const PrimaryButton = getActionButton({
  $style: { backgroundColor: getBackgroundOfWhite("var(--buttonPrimaryBackground)") },
});

/** An action that can't be undone. */
export const DangerButton = getActionButton({
  $style: { backgroundColor: getBackgroundOfWhite("var(--colorSoftError)") },
});

/** Everything else: cancelling, closing, going back. */
export const PlainButton = getActionButton({
  $color: "textHighlight",
  $backgroundColor: { hover: "grey60" },
  $border: { radius: "m", width: "xxs", color: "grey30" },
});

/** Three dots, which as a rule open a menu: `<MoreButton $dropDownMenu={dropDownMenu(kind)} />` */
export const MoreButton = (props: ComponentProps<typeof Button>) => (
  <Button
    $flex={{ verticalAlign: "center", horizontalAlign: "center" }}
    $flexChild="fixed"
    $size="xl"
    $interactive
    aria-label="More"
    {...props}
  >
    <MoreVerticalIcon />
  </Button>
);
