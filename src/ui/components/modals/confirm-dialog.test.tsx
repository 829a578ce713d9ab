/*
 * Drives the window's confirm dialog in a browser, both through the promise of `confirm` and
 * through handlers given to `open`. A small window component hands the injected functions to the
 * tests and shows error notifications in an `<output>`, where they can be read. The tests cover
 * the ways to answer, repeated presses, failing actions, questions that follow or replace one
 * another, and closing by cluster.
 */
import { type ReactNode, useState } from "react";
import { beforeEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { useInject } from "#core/container/components/use-inject.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { ControlledConfirmDialog } from "./confirm-dialog.tsx";
import {
  type ConfirmDialogProps,
  confirmInjectionToken,
  openConfirmDialogInjectable,
} from "./confirm-dialog-state.ts";
import { closeDialogsOfCluster } from "./dialogs-of-clusters.ts";
import { confirmDialogFeature } from "./feature.ts";

const feature = getFeature({
  id: "notifications",
  register: (di) =>
    di.register(
      getInjectable({
        id: "show-error-notification",
        injectionToken: showErrorNotificationInjectionToken,
        // Puts the message on the page in place of a real notification, so that a test can read
        // it.
        instantiate: () => (message) => {
          notify(message as ReactNode);

          return () => {};
        },
      }),
    ),
  dependencies: [confirmDialogFeature],
});

/**
 * Filled in when `Window` renders, so these three can be used only after `beforeEach` has rendered
 * it.
 */
let notify: (message: ReactNode) => void;
let confirm: (parameters: Pick<ConfirmDialogProps, "message">) => Promise<boolean>;
let open: (parameters: ConfirmDialogProps) => void;

const Window = () => {
  const [notification, setNotification] = useState<ReactNode>();
  notify = setNotification;
  confirm = useInject(confirmInjectionToken);
  open = useInject(openConfirmDialogInjectable);

  return (
    <>
      <output>{notification}</output>
      <ControlledConfirmDialog />
    </>
  );
};

beforeEach(async () => {
  await renderElements(<Window />, feature);
});

const press = (name: string) => userEvent.click(page.getByRole("button", { name }));
const dialog = page.getByRole("dialog");

// Each row holds a way to answer and what the promise must then resolve to. Enter needs no click
// first, because the Ok button has the focus.
it.each<[how: string, answer: () => Promise<void>, expected: boolean]>([
  ["OK", () => press("Ok"), true],
  ["Enter", () => userEvent.keyboard("{Enter}"), true],
  ["Cancel", () => press("Cancel"), false],
  ["Escape", () => userEvent.keyboard("{Escape}"), false],
  [
    "a click beside it",
    () =>
      userEvent.click(page.elementLocator(document.querySelector(".FullScreenModal") as Element), {
        position: { x: 5, y: 5 },
      }),
    false,
  ],
])("is answered by %s", async (_, answer, expected) => {
  // Not awaited yet, since it resolves only once the question is answered.
  const confirmed = confirm({ message: "Restart?" });
  await expect.element(dialog).toBeVisible();

  await answer();

  expect(await confirmed).toBe(expected);
  await expect.element(dialog).not.toBeInTheDocument();
});

it("acts once, however often and long the user presses", async () => {
  // Stays pending until both presses are made, so that the second one meets an action that is
  // under way.
  const work = Promise.withResolvers<void>();
  const restart = vi.fn(() => work.promise);
  open({ message: "Restart?", ok: restart });
  await expect.element(dialog).toBeVisible();

  // The key that opened the dialog is still held.
  const button = page.getByRole("button", { name: "Ok" }).element();
  // `dispatchEvent` returns false when a handler has prevented the default, which here means that
  // the repeated key does not press the button.
  const isPressed = button.dispatchEvent(
    new KeyboardEvent("keydown", { key: "Enter", repeat: true, bubbles: true, cancelable: true }),
  );
  expect(isPressed).toBe(false);

  await userEvent.keyboard("{Enter}{Enter}");
  work.resolve();

  await expect.element(dialog).not.toBeInTheDocument();
  expect(restart).toHaveBeenCalledOnce();
});

it("tells why an action failed, and closes", async () => {
  open({
    message: "Evict?",
    ok: async () => {
      throw new Error("The pod is gone");
    },
  });

  await press("Ok");

  await expect.element(dialog).not.toBeInTheDocument();
  await expect
    .element(page.getByRole("status"))
    .toHaveTextContent("Confirmation action failed:The pod is gone");
});

it("asks within what it was asked for, and takes what it is no longer asked for as refused", async () => {
  const answers: boolean[] = [];
  open({
    message: "Delete?",
    ok: async () => {
      // The first question's `ok` ends only when the second is answered. The second takes its
      // place meanwhile, but does not cancel it, because the first is already marked as answered.
      answers.push(await confirm({ message: "Also its volumes?" }));
    },
  });
  await press("Ok");
  await expect.element(page.getByText("Also its volumes?")).toBeVisible();
  await press("Ok");
  await expect.poll(() => answers).toEqual([true]);
  await expect.element(dialog).not.toBeInTheDocument();

  // Nobody answers this one. Asking the second replaces it, and that cancels it.
  const replaced = confirm({ message: "First?" });
  const second = confirm({ message: "Second?" });
  expect(await replaced).toBe(false);
  await press("Ok");
  expect(await second).toBe(true);
});

it("takes a question that can't be shown as refused, and asks the next one", async () => {
  // The message throws when the dialog renders it. The dialog is then closed without an answer, so
  // `cancel` runs and gives false.
  const broken = confirm({
    message: () => {
      throw new Error("No such pod");
    },
  });
  expect(await broken).toBe(false);

  const next = confirm({ message: "Restart?" });
  await press("Ok");
  expect(await next).toBe(true);
});

it("turns away from what it asks about a cluster that the user loses, and from nothing else", async () => {
  const cancel = vi.fn();
  open({ message: "Remove conf?", place: { cluster: "prod", clusterId: "one" }, cancel });
  await expect.element(dialog).toBeVisible();

  // Another cluster's id leaves the question alone, while "one", the id in its `place`, closes it.
  closeDialogsOfCluster("other");
  expect(cancel).not.toHaveBeenCalled();
  closeDialogsOfCluster("one");

  await expect.element(dialog).not.toBeInTheDocument();
  expect(cancel).toHaveBeenCalledOnce();
});
