import type { Peer } from "../../connection/peer.ts";
import type { FileFilter, OpenDialogOptions } from "../../contracts.ts";
import {
  createFolderName,
  type Folder,
  type FolderEntry,
  joinPath,
  listFolderName,
  type PathRequest,
} from "../../dialogs/requests.ts";
import { askForName } from "./ask-for-name.ts";
import { element, onEnter } from "./element.ts";
import { createFileList } from "./file-list.ts";

/** What open and save dialogs have in common: the user goes from folder to folder, and selects. */
type FileDialog = {
  readonly folder: () => Folder | undefined;
  readonly selected: () => readonly FolderEntry[];
  readonly filter: () => FileFilter | undefined;
  /** Looks a path up without going there. Gives nothing where that fails, and shows the user why. */
  readonly find: (path: string) => Promise<Folder | undefined>;
  readonly show: (folder: Folder) => void;
  /** Goes to the folder of a path or, where that fails, of another one. Gives the former. */
  readonly visit: (path: string, orElse?: string) => Promise<Folder | undefined>;
  /** Goes into the selected folder, or accepts what else is selected. Without a selection, that is a folder itself. */
  readonly open: () => void;
};

type FileDialogOptions = OpenDialogOptions & {
  readonly main: Peer;
  readonly title: string;
  readonly accept: HTMLButtonElement;
  readonly cancel: () => void;
  /** Where the user types the name of a file, which then need not exist yet. */
  readonly name?: HTMLInputElement;
  readonly onSelect: () => void;
  readonly onAccept: () => void;
  /** The user typed the path of a file; the dialog shows the folder around it. */
  readonly onFile: (file: string) => void;
};

const passes = (name: string, filter: FileFilter | undefined) =>
  !filter ||
  filter.extensions.some(
    (extension) => extension === "*" || name.toLowerCase().endsWith(`.${extension.toLowerCase()}`),
  );

export const fillFileDialog = (
  dialog: HTMLDialogElement,
  options: FileDialogOptions,
): FileDialog => {
  const { main, title, message = "", filters = [], name, accept, cancel } = options;
  const properties = new Set(options.properties);
  let folder: Folder | undefined;
  let lastVisit = 0;

  const orProblem = async <Answer>(request: Promise<Answer>) => {
    problem.textContent = "";

    try {
      return await request;
    } catch (error) {
      problem.textContent = (error as Error).message;

      return undefined;
    }
  };

  const find = (path: string) => {
    const request: PathRequest = { path, from: folder?.path, isNew: name !== undefined };

    return orProblem(main.request(listFolderName, request) as Promise<Folder>);
  };

  const filter = () => filters[types.selectedIndex];

  const showEntries = (selectedName?: string) => {
    const isShown = (entry: FolderEntry) =>
      (hidden.checked || !entry.name.startsWith(".")) &&
      (entry.isFolder || (!properties.has("openDirectory") && passes(entry.name, filter())));

    list.show(folder?.entries.filter(isShown) ?? [], selectedName);
  };

  const show = (next: Folder) => {
    const last = folder?.path;
    // Coming back up, the user finds the folder selected that he was in.
    const left = next.entries.find((entry) => joinPath(next.path, entry.name) === last);
    folder = next;
    path.value = next.path;
    // Where the user names the file, selecting it would write over what he has typed.
    showEntries((name ? undefined : next.file) ?? left?.name);
    list.element.focus();
  };

  const visit = async (wanted: string, orElse?: string) => {
    lastVisit += 1;
    const thisVisit = lastVisit;
    const found = await find(wanted);
    const shown = found ?? (orElse ? await find(orElse) : undefined);

    // A slow disk may answer after the user has gone elsewhere, or tried to.
    if (folder && thisVisit !== lastVisit) {
      return undefined;
    }

    if (shown) {
      show(shown);
    }

    return found;
  };

  const visitTyped = async () => {
    const file = (await visit(path.value))?.file;

    if (file !== undefined) {
      options.onFile(file);
    }
  };

  const createFolder = async () => {
    const name = await askForName("New folder", "Create");

    if (folder && name) {
      const created = joinPath(folder.path, name);
      await orProblem(main.request(createFolderName, created).then(() => visit(created)));
    }
  };

  const open = () => {
    const [first, ...others] = list.selected();

    if (folder && first?.isFolder && others.length === 0) {
      void visit(joinPath(folder.path, first.name));
    } else if (first || properties.has("openDirectory")) {
      options.onAccept();
    }
  };

  const tool = (icon: string, label: string, onclick: () => void) =>
    element(
      "button",
      { title: label, ariaLabel: label, onclick },
      element("i", { className: `icon ${icon}` }),
    );

  const path = element("input", { ariaLabel: "Folder", onkeydown: onEnter(visitTyped) });
  const tools = [
    tool("up", "Parent folder", () => void visit("..")),
    tool("home", "Home folder", () => void visit("~")),
    path,
    ...(properties.has("createDirectory") ? [tool("new-folder", "New folder", createFolder)] : []),
  ];
  const list = createFileList({
    isMultiple: properties.has("multiSelections"),
    onSelect: options.onSelect,
    onOpen: open,
    onLeave: () => void visit(".."),
  });
  const problem = element("output", { role: "alert" });
  const types = element(
    "select",
    { ariaLabel: "Kind of files", hidden: filters.length === 0, onchange: () => showEntries() },
    ...filters.map((filter) => element("option", {}, filter.name)),
  );
  const hidden = element("input", {
    type: "checkbox",
    checked: properties.has("showHiddenFiles"),
    onchange: () => showEntries(),
  });

  dialog.className = "file-dialog";
  dialog.ariaLabel = title;
  dialog.append(
    element("h1", {}, title),
    element("p", {}, message),
    ...(name ? [element("label", {}, "Name", name)] : []),
    element("nav", {}, ...tools),
    list.element,
    problem,
    element("div", { className: "choices" }, types, element("label", {}, hidden, "Hidden files")),
    element("footer", {}, element("button", { onclick: () => cancel() }, "Cancel"), accept),
  );

  return { folder: () => folder, selected: list.selected, filter, find, show, visit, open };
};
