/*
 * Shows the panel of a tab in a drawer that lies over the tab. The area reads the panel reactively
 * from the shared panels and hands it to an inner component, which finds the presentation by kind
 * and scopes and renders title, toolbar and content from it. Closing the drawer only sets the
 * panel of the tab to undefined; that it slides out follows from this state.
 */
import { observer } from "mobx-react";
import { type ComponentType, useLayoutEffect, useRef } from "react";
import { getInjectableComponent2 } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { computedInjectMaybeInjectionToken } from "#core/container/reactive/computed-inject-maybe.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { Drawer } from "#ui/components/drawer/drawer.tsx";
import { mainViewTabSiblingComponentInjectionToken } from "#workspace/main-view/contracts.ts";
import {
  DetailsPanelArea,
  type DetailsPanelPartProps,
  detailsPanelPresentationInjectionToken,
  detailsPanelsInjectionToken,
  type PresentedDetailsPanel,
} from "../contracts.ts";
import { DetailsPanelErrorBoundary } from "./error-boundary.tsx";
import { takeDetailsPanelAlongInjectable } from "./panels.ts";

export const DetailsPanelAreaComponent = getInjectableComponent2({
  id: "details-panel-area-component",
  injectionToken: DetailsPanelArea,
  Component: observer(({ tabId }: { readonly tabId: string }) => {
    const panels = useInject(detailsPanelsInjectionToken);
    const takeAlong = useInject(takeDetailsPanelAlongInjectable);
    const panel = panels.get(tabId);
    // After closing, `panel` is undefined while the ref still has the last one, so the drawer gets
    // its old content with `isOpen` false. Until a first panel is there, both are undefined and
    // nothing is rendered.
    const latest = useRef(panel);
    // It stays as it is while it slides out.
    latest.current = panel ?? latest.current;

    // Runs before the browser paints, so that a tab from another window does not first appear
    // without its panel.
    useLayoutEffect(() => takeAlong(tabId), [takeAlong, tabId]);

    return (
      latest.current && (
        <div className="DetailsPanelArea">
          <Panel
            panel={latest.current}
            tabId={tabId}
            isOpen={panel !== undefined}
            close={() => panels.set(tabId, undefined)}
          />
        </div>
      )
    );
  }),
});

const Panel = observer(
  ({
    panel,
    tabId,
    isOpen,
    close,
  }: {
    readonly panel: PresentedDetailsPanel;
    readonly tabId: string;
    readonly isOpen: boolean;
    readonly close: () => unknown;
  }) => {
    const { kind, scopeIds, params } = panel;
    const logError = useInject(logErrorInjectionToken);
    // Undefined where nothing presents this kind in these scopes. The drawer then stays closed and
    // its parts are empty, without an error.
    const presentation = useInject(computedInjectMaybeInjectionToken)(
      detailsPanelPresentationInjectionToken.for(kind).for(scopeIds),
    ).get();

    // The name of a part is its key in the presentation and, in lower case, its name in the log:
    // "Title" renders `presentation.Title` and is logged as "title". Each part has a boundary of
    // its own, so a toolbar that fails leaves an empty place while title and content stay.
    const renderPart = (part: string, fallback: string) => {
      const Part = presentation?.[part as keyof typeof presentation] as
        | ComponentType<DetailsPanelPartProps<unknown>>
        | undefined;

      return (
        <DetailsPanelErrorBoundary
          source={kind}
          part={part.toLowerCase()}
          logError={logError}
          params={params}
          fallback={fallback}
        >
          {Part && <Part params={params} tabId={tabId} />}
        </DetailsPanelErrorBoundary>
      );
    };

    // The panel object itself identifies the content, so a newly opened panel counts as other
    // content even if its kind and params are equal.
    return (
      <Drawer
        open={isOpen && presentation !== undefined}
        onClose={close}
        contentId={panel}
        title={renderPart("Title", "Details")}
        toolbar={renderPart("Toolbar", "")}
        data-testid="details-panel"
      >
        {renderPart("Content", "The details could not be shown.")}
      </Drawer>
    );
  },
);

/**
 * Tabs of the main view render the token's component, which `DetailsPanelAreaComponent` provides.
 */
export const detailsPanelOfTabInjectable = getInjectable({
  id: "details-panel-of-tab",
  injectionToken: mainViewTabSiblingComponentInjectionToken,
  instantiate:
    () =>
    ({ tabId }) => <DetailsPanelArea tabId={tabId} />,
});

/**
 * The area covers the whole tab, so it lets the pointer through to what is below; only its direct
 * children take clicks again.
 */
export const detailsPanelStylesheet = asStylesheet({
  id: "resources/details/panels",
  css: `
/* A panel that slides in gives its tab nothing to scroll to. */
.DetailsPanelArea {
  position: absolute;
  inset: 0;
  overflow: hidden;
  pointer-events: none;

  > * { pointer-events: auto; }

  /* Tables begin where the titles above them do. */
  .DataTableHeadCell:first-child :is(.DataTableHeadContent, .DataTableHeadOwn),
  :is(.DataTableHeadOwn, .DataTableCell, .TableCell):first-child { padding-left: 12px; }

  /* A link that is too long ends as a text does. */
  .DataTableCell button {
    overflow: hidden;
    max-width: 100%;
    text-overflow: ellipsis;
    vertical-align: bottom;
  }
}
`,
});
