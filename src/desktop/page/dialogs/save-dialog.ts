/*
 * Asks for a folder and a file name and answers with one path. The typed text goes through
 * `files.find`: if it names a folder, the dialog moves there, and otherwise the name gets its
 * extension, is compared with what exists and closes the modal. `save` lets one such attempt run
 * at a time, also while the question about replacing is open above. `start` proposes a name once
 * the first folder has been read.
 */
import type { Peer } from "../../connection/peer.ts";
import type { SaveDialogAnswer, SaveDialogOptions } from "../../contracts.ts";
import { joinPath } from "../../dialogs/requests.ts";
import { element, onEnter } from "./element.ts";
import { fillFileDialog } from "./file-dialog.ts";
import { drawMessageBox } from "./message-box.ts";
import { openModal } from "./modal.ts";

/**
 * Only the index 1, "Replace", counts as consent. Escape gives the cancel button, and Enter starts
 * on "Cancel" too, since the default button is the first unless told otherwise.
 */
const mayReplace = async (file: string) => {
  const answer = await drawMessageBox({
    type: "warning",
    message: `Replace “${file}”?`,
    detail: "A file of this name exists already. Replacing it overwrites what it contains.",
    buttons: ["Cancel", "Replace"],
    cancelButton: 0,
  });

  return answer === 1;
};

/** Lets the user say where to save a file. */
export const drawSaveDialog = async (
  main: Peer,
  options: SaveDialogOptions,
): Promise<SaveDialogAnswer> => {
  const filePath = await openModal<string>((dialog, close) => {
    // Adds the first extension of the current filter where the name has none: with "txt", "notes"
    // becomes "notes.txt" and "notes.md" stays. A leading dot alone is no extension, so ".env"
    // becomes ".env.txt". Without a filter, or with "*", the name is kept.
    const withExtension = (file: string) => {
      const [extension = "*"] = files.filter()?.extensions ?? [];

      return extension === "*" || /.\.[^.]+$/.test(file) ? file : `${file}.${extension}`;
    };

    const trySave = async () => {
      // May lead to another folder than the one on show, so the check and the path below use what
      // was found. Without a result, the dialog just stays open.
      const folder = await files.find(name.value.trim());

      if (folder && folder.file === undefined) {
        files.show(folder);
        name.value = "";
      } else if (folder?.file) {
        const file = withExtension(folder.file);
        // Compares the name with its extension added, as typing "notes" may well hit an existing
        // "notes.txt".
        const exists = folder.entries.some((entry) => entry.name === file);

        if (!exists || (await mayReplace(file))) {
          close(joinPath(folder.path, file));
        }
      }
    };

    let isSaving = false;

    const save = async () => {
      // Whoever clicks twice is still asked once, and a name says little before there is a folder.
      if (isSaving || !files.folder()) {
        return;
      }

      // Set before anything is awaited, or a second click could slip in between.
      isSaving = true;

      // The flag is cleared after a refusal or an error too; otherwise no further attempt could
      // start.
      try {
        await trySave();
      } finally {
        isSaving = false;
      }
    };

    const name = element("input", { onkeydown: onEnter(save) });

    const files = fillFileDialog(dialog, {
      ...options,
      main,
      title: options.title || "Save file",
      properties: ["createDirectory"],
      name,
      accept: element(
        "button",
        { className: "default", onclick: save },
        options.buttonLabel || "Save",
      ),
      cancel: close,
      // Selecting a folder keeps the name that was typed, so the user can look around without
      // losing it.
      onSelect: () => {
        const [selected] = files.selected();

        if (selected?.isFolder === false) {
          name.value = selected.name;
        }
      },
      onAccept: save,
      onFile: (file) => {
        name.value = file;
        name.focus();
      },
    });

    const start = async () => {
      const { defaultPath = "" } = options;
      // Gives nothing where no folder could be reached. The name then comes from the last part of
      // the path: "notes.txt" from "/home/me/notes.txt".
      const folder = await files.visit(defaultPath || "~", "~");
      name.focus();

      // A slow disk gives the user time to name the file himself.
      if (name.value === "") {
        // Where the folder is missing, the name is still a good proposal.
        name.value = (folder ? folder.file : defaultPath.split("/").at(-1)) ?? "";
        // Selects the name without its last extension, so that typing replaces the rest: 5
        // characters of "notes.txt", but all 4 of ".env".
        name.setSelectionRange(0, name.value.replace(/(?<=.)\.[^.]*$/, "").length);
      }
    };

    void start();
  });

  return { canceled: filePath === undefined, filePath: filePath ?? "" };
};
