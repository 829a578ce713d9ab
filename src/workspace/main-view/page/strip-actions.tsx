import { observer } from "mobx-react";
import { getRandomIdInjectionToken } from "#core/basics/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { CloseIcon, type NamedIcon, SplitScreenIcon } from "#ui/components/icons/named-icons.tsx";
import { Button } from "#ui/elements/elements.ts";
import {
  getMainViewTabStripActionInjectableBunch,
  mainViewTabStripActionOrderNumbers,
} from "../contracts.ts";
import { closeGroup, splitGroup } from "../tab-layout.ts";
import { mainViewInjectable } from "./main-view.ts";

const StripButton = ({
  Icon,
  label,
  onClick,
}: {
  readonly Icon: NamedIcon;
  readonly label: string;
  readonly onClick: () => unknown;
}) => (
  <Button
    $size="xl"
    $flex={{ verticalAlign: "center", horizontalAlign: "center" }}
    $interactive
    $tooltip={label}
    aria-label={label}
    $onClick={onClick}
  >
    <Icon $size="m" />
  </Button>
);

type GroupProps = { readonly groupId: string };

export const splitAction = getMainViewTabStripActionInjectableBunch({
  id: "split",
  orderNumber: mainViewTabStripActionOrderNumbers.split,
  Component: observer(({ groupId }: GroupProps) => {
    const { layout, change } = useInject(mainViewInjectable);
    const getRandomId = useInject(getRandomIdInjectionToken);
    const group = layout.get().groups.find(({ id }) => id === groupId);
    const tabId = group?.selectedTabId;

    return (
      group &&
      tabId !== undefined &&
      group.tabs.length > 1 && (
        <StripButton
          Icon={SplitScreenIcon}
          label="Move tab to the side"
          onClick={() =>
            change((current) =>
              splitGroup(current, groupId, { tabId, newGroupId: getRandomId(), side: "right" }),
            )
          }
        />
      )
    );
  }),
});

export const closeGroupAction = getMainViewTabStripActionInjectableBunch({
  id: "close-group",
  orderNumber: mainViewTabStripActionOrderNumbers.closeGroup,
  Component: observer(({ groupId }: GroupProps) => {
    const { layout, change } = useInject(mainViewInjectable);

    return (
      layout.get().groups.length > 1 && (
        <StripButton
          Icon={CloseIcon}
          label="Close group and keep its tabs"
          onClick={() => change((current) => closeGroup(current, groupId))}
        />
      )
    );
  }),
});
