/*
 * Offers two buttons as welcome items, one to pick kubeconfig files to watch and one to paste a
 * kubeconfig. Each component gets its opener through a contract token, so it doesn't depend on the
 * dialog behind it, and getItem wraps the component for the welcome page.
 */
import type { ComponentType } from "react";
import {
  openAddKubeconfigDialogInjectionToken,
  openKubeconfigPathPickerInjectionToken,
} from "#catalog/clusters/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { ContentCopyIcon, InsertDriveFileIcon } from "#ui/components/icons/named-icons.tsx";
import { Button } from "#ui/elements/elements.ts";
import { welcomeItemInjectionToken } from "#workspace/welcome/contracts.ts";

// Who has no cluster in the navigator yet finds here how to get one there.

const WatchFiles = () => {
  const openPicker = useInject(openKubeconfigPathPickerInjectionToken);

  return (
    <Button $onClick={() => openPicker("files")}>
      <InsertDriveFileIcon $size="m" />
      Add kubeconfig files…
    </Button>
  );
};

const Paste = () => {
  // Answers whether clusters were added, which the button has no use for.
  const openDialog = useInject(openAddKubeconfigDialogInjectionToken);

  return (
    <Button $onClick={() => openDialog()}>
      <ContentCopyIcon $size="m" />
      Paste a kubeconfig…
    </Button>
  );
};

/**
 * The one id names both the injectable and the item. The component is handed over uncalled,
 * because its hooks work only while React renders it.
 */
const getItem = (id: string, orderNumber: number, Component: ComponentType) =>
  getInjectable({
    id,
    injectionToken: welcomeItemInjectionToken,
    instantiate: () => ({ id, orderNumber, Component }),
  });

export const watchKubeconfigsWelcomeItem = getItem(
  "watch-kubeconfigs-welcome-item",
  10,
  WatchFiles,
);
export const pasteKubeconfigWelcomeItem = getItem("paste-kubeconfig-welcome-item", 20, Paste);
