/*
 * Drives the open and save dialogs as a user would, by keyboard and mouse, and checks the paths
 * that main gets back. The page's requests for folders are answered from an in-memory map, and
 * folders under "/asleep" wait until a test calls `wakeDisk`. That lets a test act while a listing
 * is still under way. The map outlives the single test, whereas the connection and the waiting
 * disk are made anew for each.
 */
import { afterEach, beforeEach, describe, expect, it } from "vitest";
import { page, userEvent } from "vitest/browser";
import { showOpenDialog, showSaveDialog } from "../main/dialogs/file-dialogs.ts";
import { connectPage } from "./connected-page.fixture.tsx";
import { createFolderName, type Folder, listFolderName, type PathRequest } from "./requests.ts";

/**
 * A trailing slash marks a folder among the names. To be entered, a folder also needs a key of its
 * own, without that slash.
 */
const folders = new Map([
  ["/home", ["clusters/", "notes/", ".hidden", "config.yaml", "readme.md", "values.yaml"]],
  ["/home/clusters", ["east.yaml", "west.yaml"]],
  ["/home/notes", []],
  ["/asleep", ["config.yaml"]],
  ["/logs", Array.from({ length: 5000 }, (_, index) => `${index}.log`)],
]);

/** Stands for main's disk, which this page can't reach. */
const listFolder = ({ path, from = "/home", isNew }: PathRequest): Folder => {
  // Resolving against a base that ends in a slash keeps its last folder: "west.yaml" from
  // "/home/clusters" gives "/home/clusters/west.yaml", and "~/nowhere" gives "/home/nowhere".
  const { pathname } = new URL(path.replace("~", "/home"), `file://${from}/`);
  const asked = pathname.replace(/\/$/, "");
  const isFolder = folders.has(asked);
  // A path that is no known folder is taken as a file in the folder around it:
  // "/home/clusters/west.yaml" gives the folder "/home/clusters" and the file "west.yaml".
  const folder = isFolder ? asked : asked.slice(0, asked.lastIndexOf("/"));
  const names = folders.get(folder);
  const file = asked.slice(folder.length + 1);

  // `isNew` excuses a missing file but not a missing folder, so "/home/missing/config.yaml" fails
  // either way.
  if (!names || !(isFolder || isNew || names.includes(file))) {
    throw new Error(`“${asked}” does not exist.`);
  }

  return {
    path: folder,
    file: isFolder ? undefined : file,
    entries: names.map((name) => ({
      name: name.replace("/", ""),
      isFolder: name.endsWith("/"),
      size: 1500,
      changedAt: new Date(),
    })),
  };
};

describe("file dialogs", () => {
  let main: ReturnType<typeof connectPage>;
  let wakeDisk: () => void;

  beforeEach(() => {
    main = connectPage();
    const disk = new Promise<void>((resolve) => {
      wakeDisk = resolve;
    });
    main.services.onRequest(listFolderName, async (request) => {
      const { path } = request as PathRequest;
      // Other paths await `false` and go on at once; only those under "/asleep" are held up.
      await (path.startsWith("/asleep") && disk);

      return listFolder(request as PathRequest);
    });
    // `void` makes the answer undefined instead of the whole map. The new folder can be entered,
    // but its parent's names stay as they were.
    main.services.onRequest(createFolderName, (path) => void folders.set(path as string, []));
  });

  afterEach(() => main.disconnect());

  // Locators search anew at each use, so they can be set up before a dialog exists.
  const entries = page.getByRole("listbox").getByRole("option");
  // Matches part of the text: "0.log" also finds "10.log".
  const entry = (name: string) => entries.filter({ hasText: name });
  const folder = page.getByRole("textbox", { name: "Folder" });
  const name = page.getByRole("textbox", { name: "Name" });
  const button = (text: string) => page.getByRole("button", { name: text });

  it("opens the file that is found by its first letters", async () => {
    const answer = showOpenDialog(main.peer, {});
    // Five of the six names in "/home", as ".hidden" is left out by default.
    await expect.element(entries).toHaveLength(5);
    await userEvent.keyboard("cl{Enter}");
    await expect.element(folder).toHaveValue("/home/clusters");
    await userEvent.keyboard("w{Enter}");

    await expect(answer).resolves.toEqual({ canceled: false, paths: ["/home/clusters/west.yaml"] });
  });

  it("opens several files that pass the filter", async () => {
    const answer = showOpenDialog(main.peer, {
      filters: [
        { name: "YAML", extensions: ["yaml"] },
        { name: "All", extensions: ["*"] },
      ],
      properties: ["openFile", "multiSelections", "showHiddenFiles"],
    });
    // Both folders pass the filter along with the two YAML files; ".hidden" has no fitting
    // extension, so it appears only under "All".
    await expect.element(entries).toHaveLength(4);
    await page.getByRole("combobox").selectOptions("All");
    await expect.element(entries).toHaveLength(6);
    await entry(".hidden").click();
    // Shift extends the selection from ".hidden" over "config.yaml" to "readme.md"; the Control
    // click then takes the middle one out again.
    await entry("readme.md").click({ modifiers: ["Shift"] });
    await entry("config.yaml").click({ modifiers: ["Control"] });
    await button("Open").click();

    await expect(answer).resolves.toMatchObject({ paths: ["/home/.hidden", "/home/readme.md"] });
  });

  it("picks the selected folder, or the one that the user has gone to", async () => {
    const options = { properties: ["openDirectory", "createDirectory"] } as const;
    const selected = showOpenDialog(main.peer, options);
    await entry("notes").click();
    await button("Open").click();
    await expect(selected).resolves.toMatchObject({ paths: ["/home/notes"] });

    // With nothing selected, the answer is the folder being shown.
    const entered = showOpenDialog(main.peer, { ...options, defaultPath: "/home/notes" });
    await button("New folder").click();
    // This Enter creates the folder and goes into it; the next one picks it.
    await userEvent.keyboard("new{Enter}");
    await expect.element(folder).toHaveValue("/home/notes/new");
    await userEvent.keyboard("{Enter}");
    await expect(entered).resolves.toMatchObject({ paths: ["/home/notes/new"] });
  });

  it("picks no folder before it shows one", async () => {
    const answer = showOpenDialog(main.peer, {
      defaultPath: "/asleep",
      properties: ["openDirectory"],
    });
    // The first click comes while the listing is held up and must not answer; only the second,
    // after the folder has appeared, does.
    await button("Open").click();
    wakeDisk();
    await expect.element(folder).toHaveValue("/asleep");
    await button("Open").click();

    await expect(answer).resolves.toEqual({ canceled: false, paths: ["/asleep"] });
  });

  it("shows the folder of a slow disk to a user whose own path has led nowhere", async () => {
    const answer = showOpenDialog(main.peer, { defaultPath: "/asleep" });
    // This path is refused at once while the first listing still waits. The refusal must not make
    // the dialog discard that listing when it comes.
    await folder.fill("~/nowhere");
    await userEvent.keyboard("{Enter}");
    await expect
      .element(page.getByRole("alert"))
      .toHaveTextContent("“/home/nowhere” does not exist.");
    wakeDisk();
    await expect.element(entries).toHaveLength(1);
    await button("Cancel").click();

    await expect(answer).resolves.toEqual({ canceled: true, paths: [] });
  });

  it("draws of thousands only what is seen, and finds its way through them", async () => {
    const answer = showOpenDialog(main.peer, { defaultPath: "/logs" });
    await expect.element(entry("0.log").first()).toBeVisible();
    expect(entries.elements().length).toBeLessThan(100);
    // End reaches "4999.log" and ArrowUp "4998.log"; PageUp and PageDown cancel each other out, so
    // the latter has to be in view again.
    await userEvent.keyboard("{End}{ArrowUp}{PageUp}{PageDown}");
    await expect.element(entry("4998.log")).toBeInViewport({ ratio: 1 });
    await entry("4997.log").dblClick();

    await expect(answer).resolves.toMatchObject({ paths: ["/logs/4997.log"] });
  });

  it("says why a typed path can't be shown, and stays where it is", async () => {
    const answer = showOpenDialog(main.peer, { defaultPath: "/home/clusters" });
    await expect.element(entries).toHaveLength(2);
    await folder.fill("~/nowhere");
    await userEvent.keyboard("{Enter}");
    await expect
      .element(page.getByRole("alert"))
      .toHaveTextContent("“/home/nowhere” does not exist.");
    await expect.element(entries).toHaveLength(2);
    await button("Cancel").click();

    await expect(answer).resolves.toEqual({ canceled: true, paths: [] });
  });

  it("saves under a new name with the filter's extension", async () => {
    const answer = showSaveDialog(main.peer, {
      defaultPath: "/home/clusters/kubeconfig.yaml",
      filters: [{ name: "YAML", extensions: ["yaml", "yml"] }],
    });
    await expect.element(name).toHaveValue("kubeconfig.yaml");
    // Typed without an extension, the name gets the filter's first one, "yaml".
    await name.fill("north");
    await userEvent.keyboard("{Enter}");

    await expect(answer).resolves.toEqual({
      canceled: false,
      filePath: "/home/clusters/north.yaml",
    });
  });

  it("leaves the user where he has gone while a slow disk was read", async () => {
    const answer = showSaveDialog(main.peer, { defaultPath: "/asleep/config.yaml" });
    // Leaves for "/home" before "/asleep" has been read, so the late listing must neither move the
    // user back nor touch his name.
    await button("Home folder").click();
    await expect.element(entries).toHaveLength(5);
    await name.fill("mine.yaml");
    wakeDisk();
    await expect.element(folder).toHaveValue("/home");
    await userEvent.keyboard("{Enter}");

    await expect(answer).resolves.toMatchObject({ filePath: "/home/mine.yaml" });
  });

  it("keeps the name of a user who is faster than the disk, and saves only where he sees", async () => {
    const answer = showSaveDialog(main.peer, { defaultPath: "/asleep/config.yaml" });
    await name.fill("mine.yaml");
    // No folder is shown yet, so this Enter must leave the dialog open. The typed name then has to
    // survive the arrival of the listing, which would propose "config.yaml".
    await userEvent.keyboard("{Enter}");
    await expect.element(name).toBeVisible();
    wakeDisk();
    await expect.element(folder).toHaveValue("/asleep");
    await userEvent.keyboard("{Enter}");

    await expect(answer).resolves.toMatchObject({ filePath: "/asleep/mine.yaml" });
  });

  it("proposes the name of a file that is there, and keeps its extension as the user types", async () => {
    const answer = showSaveDialog(main.peer, { defaultPath: "/home/config.yaml" });
    await expect.element(name).toHaveValue("config.yaml");
    // Typing replaces only "config", because the extension is outside the proposed selection; the
    // result is "mine.yaml".
    await userEvent.keyboard("mine{Enter}");

    await expect(answer).resolves.toMatchObject({ filePath: "/home/mine.yaml" });
  });

  it("asks before it replaces a file", async () => {
    // This folder does not exist, yet the proposed name is kept and the dialog ends up in "/home",
    // where "config.yaml" is already present.
    const answer = showSaveDialog(main.peer, { defaultPath: "/home/missing/config.yaml" });
    const question = page.getByRole("alertdialog", { name: "Replace “config.yaml”?" });
    await expect.element(name).toHaveValue("config.yaml");
    await userEvent.keyboard("{Enter}");
    await expect.element(question).toBeVisible();
    // Enter on the question closes it without replacing anything, so a hasty second Enter does no
    // harm.
    await userEvent.keyboard("{Enter}");
    await expect.element(question).not.toBeInTheDocument();
    // The second click of the pair must not raise a second question.
    await button("Save").dblClick();
    await expect.element(question).toBeVisible();
    expect(question.elements()).toHaveLength(1);
    await button("Replace").click();

    await expect(answer).resolves.toMatchObject({ filePath: "/home/config.yaml" });
  });
});
