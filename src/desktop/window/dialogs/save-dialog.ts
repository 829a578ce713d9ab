/*
 * Opens a modal with a name field above a folder browser and resolves to the path to save to, or
 * to a canceled answer with an empty path. Selecting a file copies its name into the field, and
 * both the button and Enter run `save`, which looks up what was typed before it closes anything.
 * Nothing is written here; the caller gets a path.
 */
import type { Peer } from "../../connection/peer.ts";
import type { SaveDialogAnswer, SaveDialogOptions } from "../../contracts.ts";
import { joinPath } from "../../dialogs/requests.ts";
import { element, onEnter } from "./element.ts";
import { fillFileDialog } from "./file-dialog.ts";
import { createFolderBrowser } from "./folder-browser.ts";
import { drawMessageBox } from "./message-box.ts";
import { openModal } from "./modal.ts";

const mayReplace = async (name: string) => {
  const answer = await drawMessageBox({
    type: "warning",
    message: `Replace “${name}”?`,
    detail: "A file of this name exists already. Replacing it overwrites what it contains.",
    buttons: ["Cancel", "Replace"],
    cancelButton: 0,
  });

  // Index 1 is "Replace". Any other answer leaves the file alone and the save dialog open.
  return answer === 1;
};

/** Lets the user say where to save a file. */
export const drawSaveDialog = async (
  main: Peer,
  options: SaveDialogOptions,
): Promise<SaveDialogAnswer> => {
  const { defaultPath = "~" } = options;

  const filePath = await openModal<string>((dialog, close) => {
    const withExtension = (file: string) => {
      const [extension = "*"] = browser.filter()?.extensions ?? [];

      // With the extension `txt`, `report` becomes `report.txt` and `report.md` stays as it is.
      // The pattern wants a character before the dot, so `.env` counts as having no extension and
      // becomes `.env.txt`.
      return extension === "*" || /.\.[^.]+$/.test(file) ? file : `${file}.${extension}`;
    };

    const save = async () => {
      const found = await browser.find(name.value.trim());

      // What was typed names a folder, so the browser goes there and the dialog stays open.
      if (found && found.file === undefined) {
        browser.show(found);
        name.value = "";
      } else if (found?.file) {
        const file = withExtension(found.file);
        // Compared after the extension is added, since that can turn a free name into a taken one.
        const exists = found.entries.some((entry) => entry.name === file);

        if (!exists || (await mayReplace(file))) {
          close(joinPath(found.path, file));
        }
      }
    };
    const browser = createFolderBrowser({
      main,
      filters: options.filters ?? [],
      hasOnlyFolders: false,
      hasHiddenFiles: false,
      canCreateFolders: true,
      isMultiple: false,
      isNew: true,
      onSelect: () => {
        const [selected] = browser.selected();

        if (selected?.isFolder === false) {
          name.value = selected.name;
        }
      },
      onPick: save,
      onFile: (file) => {
        name.value = file;
        name.focus();
      },
    });

    const name = element("input", {
      spellcheck: false,
      onkeydown: onEnter(save),
    });

    const start = async () => {
      const found = await browser.start(defaultPath);
      // Where the folder is missing, the name is still a good proposal.
      name.value = (found ? found.file : defaultPath.split(/[\\/]/).at(-1)) ?? "";
      name.focus();
      // Selects the name without its extension, so typing keeps the ending: 6 characters of
      // `report.txt`, but all 4 of `.env`.
      name.setSelectionRange(0, name.value.replace(/(?<=.)\.[^.]*$/, "").length);
    };

    fillFileDialog(dialog, {
      title: options.title || "Save file",
      message: options.message,
      content: [element("label", { className: "name" }, "Name", name), ...browser.content],
      accept: element(
        "button",
        { className: "default", onclick: save },
        options.buttonLabel || "Save",
      ),
      cancel: close,
    });
    void start();
  });

  return { canceled: filePath === undefined, filePath: filePath ?? "" };
};
