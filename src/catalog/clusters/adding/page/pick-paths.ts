/*
 * Lets the user pick kubeconfig files or folders in a desktop dialog and adds the picks to the
 * synced entries of the user preferences. Whoever listens for the click is told before the dialog
 * opens, and the entries change after it has answered.
 */
import { uniqBy } from "es-toolkit";
import { runInAction } from "mobx";
import { openKubeconfigPathPickerInjectionToken } from "#catalog/clusters/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import { openPathPickingDialogInjectionToken } from "#core/desktop-operations/contracts.ts";
import { onAddClusterByFilesystemClickInjectionToken } from "#kube/kubeconfigs/contracts.ts";
import { syncKubeconfigEntriesInjectable } from "#settings/user-preferences/contracts.ts";

export const openKubeconfigPathPickerInjectable = provide(
  openKubeconfigPathPickerInjectionToken,
  (di) => {
    const openPicker = di.inject(openPathPickingDialogInjectionToken);
    const entries = di.inject(syncKubeconfigEntriesInjectable);

    return async (picks) => {
      for (const tell of di.injectMany(onAddClusterByFilesystemClickInjectionToken)) {
        tell();
      }

      const { paths } = await openPicker({
        message: picks === "files" ? "Watch kubeconfig files" : "Watch folders of kubeconfig files",
        buttonLabel: "Watch",
        properties: [
          picks === "files" ? "openFile" : "openDirectory",
          "multiSelections",
          "showHiddenFiles",
        ],
      });

      // The entries are read after the await, so changes made while the dialog was open survive.
      // uniqBy keeps the first of equals: with /a stored, picking /a and /b gives /a and /b, and
      // /a stays the stored object.
      runInAction(() =>
        entries.set(
          uniqBy(
            [...entries.get(), ...paths.map((filePath) => ({ filePath }))],
            ({ filePath }) => filePath,
          ),
        ),
      );
    };
  },
);
