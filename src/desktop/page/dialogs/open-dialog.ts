/*
 * Runs a file dialog inside a modal and answers with the full paths that were picked. The button,
 * a double click and a given file name all end in `pick`, which joins names to the folder on show
 * and closes the modal. The callbacks read `files`, which exists only once `fillFileDialog` has
 * returned, so none of them may run before that.
 */
import type { Peer } from "../../connection/peer.ts";
import type { OpenDialogAnswer, OpenDialogOptions } from "../../contracts.ts";
import { joinPath } from "../../dialogs/requests.ts";
import { element } from "./element.ts";
import { fillFileDialog } from "./file-dialog.ts";
import { openModal } from "./modal.ts";

/** Lets the user pick what is there: files or, with "openDirectory", folders. */
export const drawOpenDialog = async (
  main: Peer,
  options: OpenDialogOptions,
): Promise<OpenDialogAnswer> => {
  const picksFolders = options.properties?.includes("openDirectory") ?? false;

  const paths = await openModal<readonly string[]>((dialog, close) => {
    // Does nothing while no folder is on show, or when files are wanted and no name is given: the
    // dialog then stays open.
    const pick = (names: readonly string[]) => {
      const folder = files.folder()?.path;

      if (folder && names.length > 0) {
        close(names.map((name) => joinPath(folder, name)));
      } else if (folder && picksFolders) {
        // Without a selection, it is the folder that the user has gone to.
        close([folder]);
      }
    };

    // Leaves out entries of the wrong kind. If folders are wanted and only a file is selected,
    // `pick` gets an empty list and takes the folder on show.
    const pickSelected = () =>
      pick(
        files
          .selected()
          .filter(({ isFolder }) => isFolder === picksFolders)
          .map(({ name }) => name),
      );

    const accept = element(
      "button",
      { className: "default", onclick: () => (picksFolders ? pickSelected() : files.open()) },
      options.buttonLabel || "Open",
    );

    // The options come first, so that the fields below win over those of the same name.
    const files = fillFileDialog(dialog, {
      ...options,
      main,
      title: options.title || (picksFolders ? "Open folder" : "Open file"),
      accept,
      cancel: close,
      // Without a selection, the button stays enabled for folders alone, as the one on show is an
      // answer too.
      onSelect: () => {
        accept.disabled = !picksFolders && files.selected().length === 0;
      },
      onAccept: pickSelected,
      onFile: (file) => !picksFolders && pick([file]),
    });

    // Not awaited, because `openModal` sets up its guard against stray keys right after this
    // function returns.
    void files.visit(options.defaultPath || "~", "~");
  });

  // Closing without a choice gives `undefined`, which becomes a canceled answer with no paths.
  return { canceled: !paths, paths: paths ?? [] };
};
