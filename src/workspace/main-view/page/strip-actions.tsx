/*
 * Contributes two buttons to the tab strip of a group: one moves the selected tab to a new group
 * on the right, the other closes the group. Both decide from the layout whether they show at all,
 * and act by passing an update to the main view's change.
 */
import { observer } from "mobx-react";
import { getRandomIdInjectionToken } from "#core/basics/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { IconButton } from "#ui/components/buttons/icon-button.tsx";
import { CloseIcon, SplitScreenIcon } from "#ui/components/icons/named-icons.tsx";
import {
  getMainViewTabStripActionInjectableBunch,
  mainViewTabStripActionOrderNumbers,
} from "../contracts.ts";
import { closeGroup, splitGroup } from "../tab-layout.ts";
import { mainViewInjectable } from "./main-view.ts";

type GroupProps = { readonly groupId: string };

export const splitAction = getMainViewTabStripActionInjectableBunch({
  id: "split",
  orderNumber: mainViewTabStripActionOrderNumbers.split,
  Component: observer(({ groupId }: GroupProps) => {
    const { layout, change } = useInject(mainViewInjectable);
    const getRandomId = useInject(getRandomIdInjectionToken);
    // Not found if the group has gone by the time this renders, in which case there is no button.
    const group = layout.get().groups.find(({ id }) => id === groupId);
    const tabId = group?.selectedTabId;

    // Splitting a group with a single tab would just leave it empty, so it takes two. Hidden tabs
    // count here, as the layout holds them too. The update works on the layout as it is when the
    // change is made, and the new group gets its id at that point.
    return (
      group &&
      tabId !== undefined &&
      group.tabs.length > 1 && (
        <IconButton
          iconSize="m"
          Icon={SplitScreenIcon}
          label="Move tab to the side"
          $onClick={() =>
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

    // The last group has to stay, so the button shows from two groups on.
    return (
      layout.get().groups.length > 1 && (
        <IconButton
          iconSize="m"
          Icon={CloseIcon}
          label="Close group and keep its tabs"
          $onClick={() => change((current) => closeGroup(current, groupId))}
        />
      )
    );
  }),
});
