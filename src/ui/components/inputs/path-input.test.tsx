/*
 * Tries the path input within a fake application, and the editable list by itself. The file system
 * is replaced by a function that knows one path, and the dialog by a mock whose answers are queued
 * before each click. `Chart` and `Users` hold the state, as callers of these components have to.
 */
import { useState } from "react";
import { expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { provide } from "#core/container/injectable.ts";
import { openPathPickingDialogInjectionToken } from "#core/desktop-operations/contracts.ts";
import { pathExistsInjectable } from "#storage/file-system/contracts.ts";
import { getApplicationFakeForComponent } from "#testing/application-fakes.ts";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { EditableList } from "./editable-list.tsx";
import { editableListFeature, pathInputFeature } from "./feature.ts";
import { PathInput } from "./path-input.tsx";

/**
 * Gathers the calls of both clicks, whose order is compared at the end.
 */
const openDialog = vi.fn();

/** Without styles, there is nothing to see of icons. */
const browse = (name: string) =>
  (page.getByRole("button", { name }).element() as HTMLElement).click();

const Chart = () => {
  const [path, setPath] = useState("");

  return (
    <PathInput
      value={path}
      setValue={setPath}
      placeholder="Chart"
      fileExtensions={["tgz"]}
      pathKinds={["directory", "file"]}
    />
  );
};

it("takes a path that is there, typed or browsed for", async () => {
  const { di, startApplication } = getApplicationFakeForComponent({
    feature: pathInputFeature,
    render: () => <Chart />,
  });
  // Only "/there" exists, so any other path brings the alert.
  di.override(pathExistsInjectable, () => async (path) => path === "/there");
  di.register(provide(openPathPickingDialogInjectionToken, () => openDialog));
  // Both replacements come before this, so that the rendered input meets them from the beginning.
  await startApplication();

  await userEvent.type(page.getByPlaceholder("Chart"), "/nowhere");
  await expect.element(page.getByRole("alert")).toHaveTextContent("This path does not exist");

  // A dialog that is cancelled must leave the typed path alone.
  openDialog.mockResolvedValueOnce({ canceled: true, paths: [] });
  browse("Browse for a file");
  await expect.element(page.getByPlaceholder("Chart")).toHaveValue("/nowhere");

  // Of two paths, only the first is taken. It exists, so the alert from the typed path goes away.
  openDialog.mockResolvedValueOnce({ canceled: false, paths: ["/there", "/other"] });
  browse("Browse for a folder");
  await expect.element(page.getByPlaceholder("Chart")).toHaveValue("/there");
  await expect.element(page.getByRole("alert")).not.toBeInTheDocument();
  // The extensions narrow only the choice of a file; a folder is asked for without filters.
  expect(openDialog.mock.calls).toEqual([
    [{ properties: ["openFile"], filters: [{ name: "Chart", extensions: ["tgz"] }] }],
    [{ properties: ["openDirectory"] }],
  ]);
});

it("adds texts to a list, and removes them", async () => {
  const Users = () => {
    // Two equal texts, so that items have to be told apart by their index.
    const [users, setUsers] = useState(["ada", "ada"]);

    return (
      <EditableList
        items={users}
        add={(user) => setUsers([...users, user])}
        remove={({ index }) => setUsers(users.toSpliced(index, 1))}
      />
    );
  };
  await renderElements(<Users />, editableListFeature);
  const getItems = () =>
    [...document.querySelectorAll(".EditableList .item")].map((item) => item.textContent);

  // The first Enter meets an empty field and adds nothing. The field then empties itself after
  // "bob" and keeps the focus, so "eve" starts afresh.
  await userEvent.type(page.getByRole("textbox"), "{Enter}bob{Enter}eve{Enter}");
  expect(getItems()).toEqual(["ada", "ada", "bob", "eve"]);

  // `nth` counts from 0, so this is the button of the second "ada". Just one of the two may go.
  await userEvent.click(page.getByRole("button", { name: "Remove" }).nth(1));
  expect(getItems()).toEqual(["ada", "bob", "eve"]);
});
