/*
 * Renders the selection dialog's content in a browser, without the modal stack around it, and
 * checks what reaches its callbacks. `render` returns the spies, so a test acts through the page
 * and then looks at the calls. One test covers choosing and filtering together, the other an empty
 * list of applications.
 */
import { expect, it, vi } from "vitest";
import { page } from "vitest/browser";
import { Application } from "#kube/kinds/argo/argo-cd.ts";
import { contextForRespondingFromModal } from "#ui/components/modal-stack/contracts.ts";
import { virtualListsFeature } from "#ui/components/virtual-lists/feature.ts";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { ArgoAppSelection } from "./app-selection.tsx";

const getApp = (name: string, namespace: string, status: string) =>
  new Application({ metadata: { name, namespace }, status: { sync: { status } } });

const web = getApp("web", "argocd", "OutOfSync");
/**
 * Shares its name with `web` but not its namespace, so a selection keyed by name alone would count
 * the two as one.
 */
const otherWeb = getApp("web", "shop", "Synced");
const mail = getApp("mail", "argocd", "Synced");

const render = async (apps: readonly Application[]) => {
  const respond = vi.fn();
  const onConfirm = vi.fn();
  const emitEvent = vi.fn();
  // The component closes itself through the modal context, so a provider with a spy takes the
  // place of the stack. The feature is there for the virtualizer that the rows inject.
  await renderElements(
    <contextForRespondingFromModal.Provider value={{ kind: "argo-app-selection", respond }}>
      <ArgoAppSelection
        title="Sync applications"
        apps={apps}
        confirmLabel={(count) => `Sync ${count}`}
        onConfirm={onConfirm}
        emitEvent={emitEvent}
      />
    </contextForRespondingFromModal.Provider>,
    virtualListsFeature,
  );

  return { respond, onConfirm, emitEvent };
};

const getChip = (name: string) => page.getByRole("button", { name, exact: true });

it("confirms all that is chosen, also what the filter hides", async () => {
  const { onConfirm, respond, emitEvent } = await render([mail, web, otherWeb]);
  await expect.element(getChip("out of sync")).toHaveAttribute("aria-pressed", "true");

  // Goes from one chosen application to three; the click on "mail" below takes one away, which
  // leaves the two of "Sync 2".
  await getChip("all").click();
  // Spaces and capitals have to be ignored for this to find "mail".
  await page.getByPlaceholder("Filter by name…").fill(" MAIL ");
  await expect.poll(() => page.getByRole("option").elements()).toHaveLength(1);
  await page.getByRole("option").click();
  await page.getByRole("button", { name: "Sync 2" }).click();

  // Both are hidden by the filter at this moment, yet they are passed on, in the order of `apps`.
  expect(onConfirm).toHaveBeenCalledWith([web, otherWeb]);
  expect(respond).toHaveBeenCalledOnce();
  expect(emitEvent.mock.calls).toEqual([
    ["quick-select", { quickSelect: "all" }],
    ["app-toggled", { checked: false, selectedCount: 2 }],
  ]);
});

it("has nothing to confirm without applications, and tells that it was closed", async () => {
  const { onConfirm, emitEvent } = await render([]);

  await expect.element(page.getByText("No applications match the filter.")).toBeVisible();
  // "all" would equal the empty selection here too, but only "none" may look pressed.
  await expect.element(getChip("all")).toHaveAttribute("aria-pressed", "false");
  await expect.element(getChip("none")).toHaveAttribute("aria-pressed", "true");
  await expect.element(getChip("Sync 0")).toBeDisabled();
  await getChip("Cancel").click();
  expect(emitEvent).toHaveBeenCalledWith("closed");
  expect(onConfirm).not.toHaveBeenCalled();
});
