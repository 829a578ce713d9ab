/*
 * Checks that a create request which finishes after its dialog has gone does nothing to the
 * window. The feature replaces the injected functions with stubs, and the test holds the request
 * open through a promise that it settles itself. The order matters: submit, replace the form, and
 * only then let the request succeed.
 */
import { computed } from "mobx";
import { expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { showCheckedErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { clusterDisplayNameInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import { showKubeDetailsPanelWithAutoDetectionInjectionToken } from "#resources/details/contracts.ts";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { CreateForm } from "./create-form.tsx";

/**
 * Shared by every key of the stubbed token, so a call for whichever cluster is recorded here.
 */
const showDetails = vi.fn();

const feature = getFeature({
  id: "operations-of-create-form",
  register: (di) =>
    di.register(
      getInjectable({
        id: "show-checked-error",
        injectionToken: showCheckedErrorNotificationInjectionToken,
        instantiate: () => () => () => {},
      }),
      getInjectable({
        id: "show-details",
        injectionToken: showKubeDetailsPanelWithAutoDetectionInjectionToken,
        lifecycle: getKeyedSingletonLifecycle<string>(),
        instantiate: () => showDetails as never,
      }),
      getInjectable({
        id: "cluster-display-name",
        injectionToken: clusterDisplayNameInjectionToken,
        lifecycle: getKeyedSingletonLifecycle<string>(),
        // Gives the cluster id back as its display name, which is how "prod" gets into the text
        // awaited below.
        instantiate: (_, clusterId) => computed(() => clusterId),
      }),
    ),
});

it("leaves the next dialog alone once it was cancelled", async () => {
  // Stays pending until the form has been replaced.
  const created = Promise.withResolvers<KubeObject>();
  const close = vi.fn();
  const { rerender } = await renderElements(
    <CreateForm
      clusterId="prod"
      title="Create"
      purpose="creating"
      submit={() => created.promise}
      close={close}
    >
      {null}
    </CreateForm>,
    feature,
  );
  await expect.element(page.getByText("Cluster prod")).toBeVisible();
  await userEvent.click(page.getByRole("button", { name: "Create" }));
  // Unmounts the form while its request is still running.
  await rerender(<p>Another dialog</p>);

  // The link is not empty, so a form still on screen would go on to show details.
  created.resolve({ selfLink: "/api/v1/namespaces/shop" } as KubeObject);
  // Lets the code after the form's await run first; without this pause the checks below could pass
  // too early.
  await new Promise((resolve) => setTimeout(resolve, 50));

  expect(close).not.toHaveBeenCalled();
  expect(showDetails).not.toHaveBeenCalled();
});
