/*
 * Checks in a browser that the pod page shows the component with the lowest order number. The page
 * is resolved through its injection token, as the application would do it, and competes with two
 * made-up rivals.
 */
import { expect, it } from "vitest";
import { page } from "vitest/browser";
import { useInject } from "#core/container/components/use-inject.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { kubernetesResourceComponentInjectionToken } from "#resources/tabs/contracts.ts";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { podBunch, podListCompetitionInjectionToken } from "./pod-list.tsx";

/**
 * Goes by the resource path, so the test doesn't depend on which component is registered for it.
 */
const Page = () => {
  const Pods = useInject(kubernetesResourceComponentInjectionToken.for("/api/pods"));

  return <Pods clusterId="some-cluster" tabId="some-tab" resource="/api/pods" />;
};

it("leaves its place to the competitor with the lowest number", async () => {
  const compete = (orderNumber: number) =>
    getInjectable({
      id: `competitor-${orderNumber}`,
      injectionToken: podListCompetitionInjectionToken,
      instantiate: () => ({
        orderNumber,
        // Includes the cluster id, to prove that the props reach the winner.
        Component: ({ clusterId }) => `${orderNumber} in ${clusterId}`,
      }),
    });

  await renderElements(
    <Page />,
    getFeature({
      id: "pods",
      // The built-in list has number 10, so 5 has to beat both 10 and 20. It is registered last,
      // which shows that the order of registration doesn't decide.
      register: (di) => di.register(podBunch.page, podBunch.competitor, compete(20), compete(5)),
    }),
  );

  await expect.element(page.getByText("5 in some-cluster")).toBeVisible();
});
