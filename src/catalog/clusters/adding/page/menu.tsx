/*
 * Builds the dropdown menu with further ways to add clusters. Each row is a small component that
 * injects an opener and calls it on click: two start the path picker, one the paste dialog and one
 * the list of watched paths. The rows and the menu kind sit in one bunch, so they are registered
 * together.
 */
import {
  addKubeconfigsMenuKind,
  openAddKubeconfigDialogInjectionToken,
  openKubeconfigPathPickerInjectionToken,
} from "#catalog/clusters/contracts.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import {
  getDropDownMenuItemInjectableBunch,
  getDropDownMenuKindInjectableBunch,
} from "#ui/components/drop-down-menu/contracts.ts";
import { DropDownMenuAction } from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";
import {
  ContentCopyIcon,
  FolderIcon,
  InsertDriveFileIcon,
  VisibilityIcon,
} from "#ui/components/icons/named-icons.tsx";
import { openWatchedKubeconfigsModalInjectable } from "./connector-dialog.tsx";

const WatchFiles = () => {
  const openPicker = useInject(openKubeconfigPathPickerInjectionToken);

  return (
    <DropDownMenuAction Icon={InsertDriveFileIcon} $onClick={() => openPicker("files")}>
      Watch Files…
    </DropDownMenuAction>
  );
};

const WatchFolders = () => {
  const openPicker = useInject(openKubeconfigPathPickerInjectionToken);

  return (
    <DropDownMenuAction Icon={FolderIcon} $onClick={() => openPicker("folders")}>
      Watch Folders…
    </DropDownMenuAction>
  );
};

const Paste = () => {
  // The opener comes from a shared token, so this row does not import the module of the paste
  // dialog.
  const openDialog = useInject(openAddKubeconfigDialogInjectionToken);

  return (
    <DropDownMenuAction Icon={ContentCopyIcon} $onClick={() => openDialog()}>
      Paste Kubeconfig…
    </DropDownMenuAction>
  );
};

const ShowWatched = () => {
  // Unlike the other rows, this one injects the opener directly from the neighbouring module,
  // which ties the menu to that dialog.
  const openDialog = useInject(openWatchedKubeconfigsModalInjectable);

  return (
    <DropDownMenuAction Icon={VisibilityIcon} $onClick={() => openDialog()}>
      Watched Kubeconfigs…
    </DropDownMenuAction>
  );
};

/**
 * The type of Paste stands for all four rows, as none of them takes props. The order numbers are
 * ten apart, so a new row fits between two others without renumbering, for example at 25 between
 * folders and paste.
 */
const getRow = (id: string, orderNumber: number, Component: typeof Paste) =>
  getDropDownMenuItemInjectableBunch({ id, kind: addKubeconfigsMenuKind, orderNumber, Component });

export const addKubeconfigsMenu = getInjectableBunch({
  kind: getDropDownMenuKindInjectableBunch({
    id: "add-kubeconfigs-menu-kind",
    kind: addKubeconfigsMenuKind,
    description: "Opens from the button that adds kubeconfigs, to add clusters in other ways.",
  }),
  watchFiles: getRow("watch-kubeconfig-files-menu-item", 10, WatchFiles),
  watchFolders: getRow("watch-kubeconfig-folders-menu-item", 20, WatchFolders),
  paste: getRow("paste-kubeconfig-menu-item", 30, Paste),
  showWatched: getRow("watched-kubeconfigs-menu-item", 40, ShowWatched),
});
