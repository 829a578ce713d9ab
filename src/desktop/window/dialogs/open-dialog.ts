/*
 * Opens a modal with a folder browser and resolves to the full paths the user picked, or to a
 * canceled answer with an empty list when the modal closes without a value. The browser, the
 * accept button and the pick functions refer to one another through callbacks that run after all
 * of them exist. Every way of picking ends in `close`, whose argument becomes the result of
 * `openModal`.
 */
import type { Peer } from "../../connection/peer.ts";
import type { OpenDialogAnswer, OpenDialogOptions } from "../../contracts.ts";
import { joinPath } from "../../dialogs/requests.ts";
import { element } from "./element.ts";
import { fillFileDialog } from "./file-dialog.ts";
import { createFolderBrowser } from "./folder-browser.ts";
import { openModal } from "./modal.ts";

/** Lets the user pick what is there: files or, with "openDirectory", folders. */
export const drawOpenDialog = async (
  main: Peer,
  options: OpenDialogOptions,
): Promise<OpenDialogAnswer> => {
  const properties = new Set(options.properties);
  const picksFolders = properties.has("openDirectory");

  const paths = await openModal<readonly string[]>((dialog, close) => {
    const pick = (names: readonly string[]) => {
      const folder = browser.folder()?.path ?? "";

      close(names.map((name) => joinPath(folder, name)));
    };

    const pickSelected = () => {
      // Entries of the other kind are dropped: when files are wanted, selecting the folder `src`
      // and the file `a.txt` leaves `a.txt` to pick.
      const selected = browser.selected().filter(({ isFolder }) => isFolder === picksFolders);
      const folder = browser.folder();

      if (selected.length > 0) {
        pick(selected.map(({ name }) => name));
      } else if (picksFolders && folder) {
        close([folder.path]);
      }
    };

    const browser = createFolderBrowser({
      main,
      filters: options.filters ?? [],
      hasOnlyFolders: picksFolders,
      hasHiddenFiles: properties.has("showHiddenFiles"),
      canCreateFolders: properties.has("createDirectory"),
      isMultiple: properties.has("multiSelections"),
      isNew: false,
      onSelect: () => {
        // Folders need no selection, because `pickSelected` then falls back to the current folder.
        accept.disabled = !picksFolders && browser.selected().length === 0;
      },
      onPick: pickSelected,
      onFile: (file) => !picksFolders && pick([file]),
    });

    // Without a selection, it is the folder one is in that is picked.
    const accept = element(
      "button",
      { className: "default", onclick: picksFolders ? pickSelected : browser.open },
      options.buttonLabel || "Open",
    );

    fillFileDialog(dialog, {
      title: options.title || (picksFolders ? "Open folder" : "Open file"),
      message: options.message,
      content: browser.content,
      accept,
      cancel: close,
    });
    void browser.start(options.defaultPath || "~");
  });

  return { canceled: !paths, paths: paths ?? [] };
};
