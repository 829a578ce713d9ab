import type { Peer } from "../../connection/peer.ts";
import type { FileFilter } from "../../contracts.ts";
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

/** The part of a file dialog in which the user goes from folder to folder and selects. */
export type FolderBrowser = {
  readonly content: readonly HTMLElement[];
  readonly folder: () => Folder | undefined;
  readonly selected: () => readonly FolderEntry[];
  readonly filter: () => FileFilter | undefined;
  /** Looks a path up without going there. Gives nothing where that fails, and shows the user why. */
  readonly find: (path: string) => Promise<Folder | undefined>;
  readonly show: (folder: Folder) => void;
  /** Shows the folder of a path or, where there is none, the home folder. Gives the former. */
  readonly start: (path: string) => Promise<Folder | undefined>;
  /** Goes into the selected folder, or picks what else is selected. */
  readonly open: () => void;
};

type FolderBrowserOptions = {
  readonly main: Peer;
  readonly filters: readonly FileFilter[];
  readonly hasOnlyFolders: boolean;
  readonly hasHiddenFiles: boolean;
  readonly canCreateFolders: boolean;
  readonly isMultiple: boolean;
  /** Whether a path may name a file that does not exist yet. */
  readonly isNew: boolean;
  readonly onSelect: () => void;
  readonly onPick: () => void;
  /** The user typed the path of a file; the browser shows the folder around it. */
  readonly onFile: (file: string) => void;
};

const passes = (name: string, filter: FileFilter | undefined) =>
  !filter ||
  filter.extensions.some(
    (extension) => extension === "*" || name.toLowerCase().endsWith(`.${extension.toLowerCase()}`),
  );

export const createFolderBrowser = (options: FolderBrowserOptions): FolderBrowser => {
  const { main, filters, hasOnlyFolders, hasHiddenFiles, canCreateFolders, isMultiple } = options;
  let folder: Folder | undefined;
  let lastVisit = 0;

  const orProblem = async (request: Promise<unknown>) => {
    problem.textContent = "";

    try {
      return await request;
    } catch (error) {
      problem.textContent = (error as Error).message;

      return undefined;
    }
  };

  const find = async (path: string) => {
    const request: PathRequest = { path, from: folder?.path, isNew: options.isNew };

    return (await orProblem(main.request(listFolderName, request))) as Folder | undefined;
  };

  const filter = () => filters[types.selectedIndex];

  const showEntries = (selectedName?: string) => {
    const isShown = ({ name, isFolder }: FolderEntry) =>
      (hidden.checked || !name.startsWith(".")) &&
      (isFolder || (!hasOnlyFolders && passes(name, filter())));

    list.show(folder?.entries.filter(isShown) ?? [], selectedName);
  };

  const show = (next: Folder) => {
    const last = folder?.path;
    // Coming back up, the user finds the folder selected that he was in.
    const left = next.entries.find(({ name }) => joinPath(next.path, name) === last);
    folder = next;
    path.value = next.path;
    showEntries(next.file ?? left?.name);
    list.element.focus();
  };

  const visit = async (wanted: string) => {
    lastVisit += 1;
    const visit = lastVisit;
    const found = await find(wanted);

    // A slow disk may answer after the user has gone elsewhere.
    if (!found || visit !== lastVisit) {
      return undefined;
    }

    show(found);

    return found.file;
  };

  const start = async (wanted: string) => {
    const found = await find(wanted);
    const first = found ?? (await find("~"));

    if (first) {
      show(first);
    }

    return found;
  };

  const visitTyped = async () => {
    const file = await visit(path.value);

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
    } else if (first) {
      options.onPick();
    }
  };

  const list = createFileList({ isMultiple, onSelect: options.onSelect, onOpen: open });
  list.element.addEventListener("keydown", ({ key }) => key === "Backspace" && void visit(".."));
  const path = element("input", {
    ariaLabel: "Folder",
    spellcheck: false,
    onkeydown: onEnter(visitTyped),
  });
  const types = element(
    "select",
    { ariaLabel: "Kind of files", hidden: filters.length === 0, onchange: () => showEntries() },
    ...filters.map(({ name }) => element("option", {}, name)),
  );
  const hidden = element("input", {
    type: "checkbox",
    checked: hasHiddenFiles,
    onchange: () => showEntries(),
  });
  const problem = element("output", { role: "alert" });

  const tool = (name: string, label: string, onclick: () => void) =>
    element(
      "button",
      { title: label, ariaLabel: label, onclick },
      element("i", { className: `icon ${name}` }),
    );

  return {
    content: [
      element(
        "nav",
        {},
        tool("up", "Parent folder", () => void visit("..")),
        tool("home", "Home folder", () => void visit("~")),
        path,
        ...(canCreateFolders ? [tool("new-folder", "New folder", createFolder)] : []),
      ),
      list.element,
      problem,
      element("div", { className: "choices" }, types, element("label", {}, hidden, "Hidden files")),
    ],
    folder: () => folder,
    selected: list.selected,
    filter,
    find,
    show,
    start,
    open,
  };
};
