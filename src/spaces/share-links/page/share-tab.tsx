/*
 * Adds an item to the menu of a tab that makes a link to the page shown there. The link is sent
 * over a channel to where the menu for sharing opens, and the text chosen in that menu comes back
 * over a second channel to the listener at the end, which puts it on the clipboard. A cluster of a
 * space is named by its id, any other by a hash of its server's address, and the type of
 * connection in the link says which of the two it is.
 */
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import { copyToClipboardInjectionToken } from "#core/desktop-operations/contracts.ts";
import {
  getMessageChannelListenerInjectable,
  requestFromChannelInjectionToken,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { showCheckedErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { requestEntitiesWithKindInjectionToken } from "#kube/entities/contracts.ts";
import {
  type KubernetesResourceTabData,
  kubernetesResourceKindTabDataReactiveInjectionToken,
} from "#resources/tabs/contracts.ts";
import { isSpacesClusterEntity } from "#spaces/catalog/contracts.ts";
import { getDropDownMenuItemInjectableBunch } from "#ui/components/drop-down-menu/contracts.ts";
import { DropDownMenuAction } from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";
import {
  mainViewTabMenuKind,
  mainViewTabMenuOrderNumbers,
} from "#workspace/main-view/contracts.ts";
import {
  getClusterAddressHash,
  getClusterServerChannel,
  getCustomProtocolUrl,
  kubeClusterEntityKindData,
  openShareMenuChannel,
} from "../contracts.ts";
import { copyLinkChannel } from "../copied-links.ts";

/** Makes a link to a page of a cluster. Members of a space know its clusters by their ids. */
export const getLinkToPageInjectable = make("get-link-to-page-of-cluster", (di) => {
  const request = di.inject(requestFromChannelInjectionToken);
  const requestEntities = di.inject(requestEntitiesWithKindInjectionToken);

  return async ({ clusterId, resource }: KubernetesResourceTabData): Promise<string> => {
    const clusters = await requestEntities(kubeClusterEntityKindData);
    // A cluster that isn't in the list counts as not shared, and so gets a direct link.
    const isShared = clusters
      .filter(isSpacesClusterEntity)
      .some(({ metadata }) => metadata.id === clusterId);

    // Both parts are chosen together, since whoever opens the link reads the specifier by its
    // type: "cohesa" has it looked up as an id, "direct" as a hash. The address of the server is
    // requested only for a direct link.
    return getCustomProtocolUrl({
      frame: "cluster",
      tail: resource,
      ...(isShared
        ? { connectionType: "cohesa", clusterSpecifier: clusterId }
        : {
            connectionType: "direct",
            clusterSpecifier: getClusterAddressHash(
              await request(getClusterServerChannel, clusterId),
            ),
          }),
    });
  };
});

export const sharePageInjectable = make("share-page-of-cluster", (di) => {
  const showError = di.inject(showCheckedErrorNotificationInjectionToken);

  return async (page: KubernetesResourceTabData): Promise<void> => {
    try {
      // The arguments are awaited before the message is sent, so a link that can't be made opens
      // no menu and ends in the notification below.
      di.inject(sendMessageToChannelInjectionToken)(
        openShareMenuChannel,
        await di.inject(getLinkToPageInjectable)(page),
      );
    } catch (error) {
      showError?.(error, "There is no link to this view");
    }
  };
});

type OfTab = { readonly data: { readonly tabId: string } };

/**
 * Observes the data of its tab, so the item comes and goes as the tab gets or loses a page.
 */
const ShareItem = observer(({ data: { tabId } }: OfTab) => {
  const page = useInject(kubernetesResourceKindTabDataReactiveInjectionToken, tabId).get();
  const share = useInject(sharePageInjectable);

  return page ? <DropDownMenuAction $onClick={() => share(page)}>Share</DropDownMenuAction> : null;
});

export const shareTabMenuItem = getDropDownMenuItemInjectableBunch({
  id: "share-tab-menu-item",
  kind: mainViewTabMenuKind,
  orderNumber: mainViewTabMenuOrderNumbers.sectionEnd + 30,
  Component: ShareItem,
});

export const copyLinkListenerInjectable = getMessageChannelListenerInjectable({
  id: "copy-link",
  channel: copyLinkChannel,
  getHandler: (di) => {
    const copy = di.inject(copyToClipboardInjectionToken);

    return (link) => {
      // The message doesn't say which window it is meant for, so each page that gets it looks at
      // its own focus. One without the focus leaves the clipboard alone.
      if (document.hasFocus()) {
        copy(link);
      }
    };
  },
});
