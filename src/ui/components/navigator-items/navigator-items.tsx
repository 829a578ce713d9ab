import { Children, type ComponentProps, useState } from "react";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import {
  ChevronRightIcon,
  KeyboardArrowDownIcon,
  KeyboardArrowRightIcon,
  type NamedIconProps,
  SpinnerBarsIcon,
} from "#ui/components/icons/named-icons.tsx";
import { CutText } from "#ui/components/texts/cut-text.tsx";
import { Div } from "#ui/elements/elements.ts";
import type { TShirtSize } from "#ui/elements/scale.ts";

// What the rows of navigator items are made of:
//
//     <>
//       <NavigatorLeafIndicator />
//       <NavigatorItemIcon><NoteIcon $size={navigatorItemIconSize} /></NavigatorItemIcon>
//       <NavigatorItemLabel>{item.name}</NavigatorItemLabel>
//     </>

type ElementProps = ComponentProps<typeof Div>;

const indicatorSize: TShirtSize = "l";

/** The size of icons in a row. */
export const navigatorItemIconSize: TShirtSize = "m";

/** Begins the row of an item that has others below it. */
export const NavigatorBranchIndicator = ({
  isOpen,
  ...props
}: NamedIconProps & { readonly isOpen: boolean }) => {
  const Icon = isOpen ? KeyboardArrowDownIcon : KeyboardArrowRightIcon;

  return <Icon $size={indicatorSize} {...props} />;
};

/** Begins the row of an item that has nothing below it. */
export const NavigatorLeafIndicator = (props: ElementProps) => (
  <Div $width={indicatorSize} $flexChild="fixed" {...props} />
);

/** Begins the row of an item while what is below it is on its way. */
export const NavigatorLoadingIndicator = (props: NamedIconProps) => (
  <SpinnerBarsIcon $size={indicatorSize} {...props} />
);

/** Takes no room while it has no icon. */
export const NavigatorItemIcon = ({ $className, ...props }: ElementProps) => (
  <Div {...props} $className={["NavigatorItemIcon", $className]} />
);

/** The name, on one line. */
export const NavigatorItemLabel = ({ $className, children, ...props }: ElementProps) => (
  <Div {...props} $className={["NavigatorItemLabel", $className]}>
    {Children.map(children, (child) => (
      <span>{child}</span>
    ))}
  </Div>
);

/** A name whose tooltip shows only while it tells more than can be read already. */
export const NavigatorItemName = ({
  name,
  tooltip,
  ...props
}: ElementProps & { readonly name: string; readonly tooltip: string }) => {
  const [isCut, setIsCut] = useState(false);

  return (
    <NavigatorItemLabel
      onPointerEnter={({ currentTarget }) =>
        setIsCut(
          [...currentTarget.querySelectorAll("span")].some(
            ({ scrollWidth, clientWidth }) => scrollWidth > clientWidth,
          ),
        )
      }
      $tooltip={{ contentText: isCut || tooltip !== name ? tooltip : "", position: "right" }}
      {...props}
    >
      <CutText text={name} />
    </NavigatorItemLabel>
  );
};

/** At the end of the row. */
export const NavigatorItemActions = ({ $className, ...props }: ElementProps) => (
  <Div {...props} $className={["NavigatorItemActions", $className]} />
);

export const NavigatorDrillDownButton = (props: NamedIconProps) => (
  <ChevronRightIcon
    $size="s"
    $interactive
    $tooltip={{ contentText: "Drill into", position: "right" }}
    {...props}
  />
);

export const navigatorItemsStylesheet = asStylesheet({
  id: "ui/components/navigator-items/navigator-items.css",
  css: `
/* The lines that show the levels of the tree lie below. */
.NavigatorItemIcon, .NavigatorItemLabel, .NavigatorItemActions { position: relative; }

.NavigatorItemIcon {
  display: flex;
  flex: none;
  align-items: center;
  justify-content: center;
  width: 16px;
  /* So that the names in a folder begin where its own name does. */
  margin-left: -4px;

  &:empty { display: none; }
}

.NavigatorItemLabel {
  display: flex;
  flex: 1;
  gap: 4px;
  min-width: 0;
  white-space: nowrap;
  user-select: none;

  > * { min-width: 0; overflow: hidden; text-overflow: ellipsis; }
}

.NavigatorItemActions, .NavigatorHoverCommands {
  display: flex;
  flex: none;
  align-items: center;
  gap: 4px;
}
`,
});
