/*
 * Renders the sub-window component with a made-up window ref and descriptor, and checks what a
 * user sees in three cases: content that works, content that throws, and content that is not there
 * yet. A small feature supplies the kind, its content and its controls. The render helper sets up
 * the container and gives back the container, the error log and the screen still to be awaited.
 */
import { observable, runInAction } from "mobx";
import { expect, it, vi } from "vitest";
import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import {
  getSubWindowKind,
  type SubWindowContentProps,
} from "#shell/sub-windows/kinds/contracts.ts";
import {
  getSubWindowHeaderBarItemInjectableBunch,
  getSubWindowKindInjectableBunch,
} from "#shell/sub-windows/kinds/declaring/contracts.ts";
import { thisSubWindowInjectable } from "#shell/sub-windows/page/contracts.ts";
import {
  subWindowRefInjectionToken,
  whatSubWindowsRenderIsLoadingInjectionToken,
} from "#shell/window-messaging/contracts.ts";
import { getOverrideOf, substitute } from "#testing/overrides.ts";
import { renderInWindow } from "#testing/page/render-in-window.tsx";
import { getRendererDiForUnitTesting } from "#testing/substitute-containers.ts";
import { subWindowHostFeature } from "./feature.ts";
import { subWindowRootFrameChildInjectable } from "./sub-window.tsx";

type Params = { readonly pod: string };

/**
 * The feature's id "pods" and this name make up the kind id "pods:logs", under which the window
 * looks for its content.
 */
const logsKind = getSubWindowKind<Params>()("logs");

const getLogsFeature = (Component: (props: SubWindowContentProps<Params>) => string) => {
  // The kind can be replaced, so that a test can add a control that belongs to another kind of
  // window.
  const getButton = (id: string, orderNumber: number, kind = logsKind) =>
    getSubWindowHeaderBarItemInjectableBunch({
      id,
      kind,
      side: "right",
      orderNumber,
      Component: ({ params }) => <button type="button">{`${id} ${params.pod}`}</button>,
    });

  return getFeature({
    id: "pods",
    // "Stop" is registered before "Clear" but has the higher order number, so a right result shows
    // that the numbers decide. "Other" belongs to the kind "shell" and must not turn up.
    register: (di) =>
      di.register(
        getButton("Stop", 20),
        getButton("Clear", 10),
        getButton("Other", 10, getSubWindowKind<Params>()("shell")),
        getSubWindowKindInjectableBunch({
          kind: logsKind,
          Component,
          configuration: {
            title: "Logs",
            defaultWidth: 600,
            defaultHeight: 400,
            minWidth: 200,
            minHeight: 100,
          },
        }),
      ),
  });
};

const render = (...features: readonly ReturnType<typeof getFeature>[]) => {
  const di = getRendererDiForUnitTesting({
    additionalFeatures: [subWindowHostFeature, ...features],
  });
  const params: Params = { pod: "nginx" };
  // The substitutes have to be in place before the component is injected and rendered, as it reads
  // the ref and the descriptor from the container.
  substitute(di, subWindowRefInjectionToken, { kindId: "pods:logs", id: "a" });
  substitute(
    di,
    thisSubWindowInjectable,
    Promise.resolve({ kindId: "pods:logs", title: "Logs", params }),
  );
  const logError = getOverrideOf(di, logErrorInjectionToken);
  const SubWindow = di.inject(subWindowRootFrameChildInjectable);

  // The screen is a promise within an object, so the container and the log can be had before it is
  // awaited.
  return { di, logError, screen: renderInWindow(di, <SubWindow />) };
};

it("shows the content and the controls of its kind", async () => {
  const screen = await render(getLogsFeature(({ id, params }) => `${id}: ${params.pod}`)).screen;

  await expect.element(screen.getByRole("main")).toHaveTextContent("a: nginx");
  // Order 10 comes before 20, and the button of the other kind is missing.
  expect(
    screen
      .getByRole("button")
      .elements()
      .map(({ textContent }) => textContent),
  ).toEqual(["Clear nginx", "Stop nginx"]);
});

it("tells why its content fails, and keeps its controls", async () => {
  // React reports errors caught by a boundary on the console, which would clutter the test's
  // output.
  vi.spyOn(console, "error").mockImplementation(() => {});
  const failure = new Error("no pod");
  const { logError, ...rendered } = render(
    getLogsFeature(() => {
      // The same error object is thrown and later expected in the log, so the log must get the
      // original error and not only its text.
      throw failure;
    }),
  );
  const screen = await rendered.screen;

  await expect.element(screen.getByRole("alert").getByText("no pod")).toBeVisible();
  // The controls are outside the content's error boundary, so they outlive its failure.
  await expect.element(screen.getByText("Stop nginx")).toBeVisible();
  expect(logError).toHaveBeenCalledWith(
    'The content of sub-window kind "pods:logs" failed to render',
    failure,
  );
});

it("waits for content that is still loading", async () => {
  const isLoading = observable.box(true);
  // No feature is given, so nothing provides content for "pods:logs", and the loading state alone
  // decides what is shown.
  const { di, ...rendered } = render();
  di.register(
    getInjectable({
      id: "loading",
      injectionToken: whatSubWindowsRenderIsLoadingInjectionToken,
      // The box itself is contributed and not its value, so that setting it later is noticed.
      instantiate: () => isLoading as never,
    }),
  );
  const screen = await rendered.screen;

  await expect.element(screen.getByRole("progressbar")).toBeInTheDocument();
  // Once loading is over and there is still no content, the progress bar has to give way to a
  // notice.
  runInAction(() => isLoading.set(false));
  await expect.element(screen.getByRole("alert")).toBeVisible();
});
