/*
 * Renders the toolbar in a browser and checks that its buttons hold their places while items come
 * and go. The items are contributed from an observable list of names, so the test changes the
 * toolbar by setting that list. It then follows three stages: a change while the pointer is over a
 * button, the pointer leaving, and the return of an item that was gone.
 */
import { observable, runInAction } from "mobx";
import { expect, it } from "vitest";
import { page, userEvent } from "vitest/browser";
import { getInjectable } from "#core/container/injectable.ts";
import { Pod } from "#kube/kinds/pod/pod.ts";
import { apiManagerInjectionToken } from "#kube/stores/contracts.ts";
import { cast } from "#testing/cast.ts";
import { substitute } from "#testing/overrides.ts";
import { dropDownMenuFeature } from "#ui/components/drop-down-menu/feature.ts";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { errorBoundaryFeature } from "#ui/elements/error-boundaries/feature.ts";
import { kubeObjectMenuItemInjectionToken, kubeObjectMenuItemLifecycle } from "../contracts.ts";
import { kubeObjectMenuItemsInjectable } from "./items.tsx";
import { toolbarMenuInjectable } from "./menus.tsx";

const pod = new Pod(cast({ kind: "Pod", apiVersion: "v1", metadata: { name: "web" } }));
/**
 * Suspend and resume share 5 on purpose, as items with equal numbers count as taking the same
 * place. The others need numbers of their own, or one would stand in for another.
 */
const numbers = { evict: 1, logs: 2, shell: 3, ask: 4, suspend: 5, resume: 5, delete: 6 };

it("leaves what stands above the details of an object under the mouse, whatever comes and goes", async () => {
  const names = observable.box(["logs", "shell", "suspend", "delete"] as (keyof typeof numbers)[]);
  const { di, rerender } = await renderElements(null, dropDownMenuFeature, errorBoundaryFeature);
  di.register(
    kubeObjectMenuItemsInjectable,
    toolbarMenuInjectable,
    getInjectable({
      id: "items-of-test",
      injectionToken: kubeObjectMenuItemInjectionToken,
      lifecycle: kubeObjectMenuItemLifecycle,
      // The names are read in the inner function, which runs inside the computed of the menu. Read
      // in the outer one, they would be taken once and later changes would not reach the toolbar.
      instantiate: () => () =>
        names.get().map((name) => ({
          id: name,
          kind: "action" as const,
          labelText: name,
          Icon: () => <div style={{ width: 20, height: 20 }} />,
          orderNumber: numbers[name],
        })),
    }),
  );
  substitute(di, apiManagerInjectionToken, Promise.withResolvers<never>().promise);
  const Toolbar = di.inject(toolbarMenuInjectable);
  await rerender(
    <div style={{ display: "flex", justifyContent: "end" }}>
      <Toolbar clusterId="a" tabId="pods" object={pod} />
    </div>,
  );
  // Adds " (off)" to the name of a disabled button, so one list of texts shows order, presence and
  // state together.
  const getNames = () =>
    page
      .getByRole("button")
      .elements()
      .map(
        (button) =>
          `${button.ariaLabel}${button.matches("[aria-disabled=true], :disabled") ? " (off)" : ""}`,
      );
  const show = (...next: (keyof typeof numbers)[]) => runInAction(() => names.set(next));

  // The pointer has to be over the toolbar before the names change, since that is what makes new
  // items wait.
  await userEvent.hover(page.getByRole("button", { name: "shell" }));
  show("evict", "logs", "ask", "resume", "delete");
  // Evict (1) and ask (4) find no shown button with their id or number, so they wait. Resume (5)
  // takes the place of suspend (5) at once. Shell is gone from the items but stays, disabled,
  // where it was.
  await expect.poll(getNames).toEqual(["logs", "shell (off)", "resume", "delete"]);

  await userEvent.unhover(document.body);
  // With the pointer gone the waiting items come in at their numbers. Shell remains disabled, as
  // leaving the toolbar doesn't clear away what is gone.
  await expect.poll(getNames).toEqual(["evict", "logs", "shell (off)", "ask", "resume", "delete"]);

  show("evict", "logs", "shell", "ask", "resume", "delete");
  // Once shell is offered again, the live item replaces the disabled one of the same id.
  await expect.poll(getNames).toEqual(["evict", "logs", "shell", "ask", "resume", "delete"]);
});
