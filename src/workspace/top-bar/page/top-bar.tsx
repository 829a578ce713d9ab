/*
 * Renders the bar as a strip with contributed items at its left and right ends, and offers it to
 * the root layout as its top component. Its size comes from the stylesheet, except on a Mac, where
 * inline styles follow the page's zoom factor.
 */
import { observer } from "mobx-react";
import type { CSSProperties } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { isMacInjectable } from "#core/platform/contracts.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import {
  applicationWindowTitleBarGeometry,
  pageZoomFactorReactiveInjectionToken,
  windowTitleBarAnchorName,
} from "#shell/windows/contracts.ts";
import { ContributedItems } from "#ui/elements/error-boundaries/contributed-items.tsx";
import { rootLayoutTopComponentInjectionToken } from "#workspace/window-root/contracts.ts";
import { leftItemInjectionToken, rightItemInjectionToken } from "../contracts.ts";

/** macOS draws its window buttons into the bar. They stay as they are when the user enlarges the page. */
const getStyleForMac = (zoomFactor: number): CSSProperties => ({
  height: applicationWindowTitleBarGeometry.height / zoomFactor,
  paddingLeft: applicationWindowTitleBarGeometry.windowControlsWidth / zoomFactor,
});

/**
 * Has to be an observer: it reads the zoom factor during rendering, and must render again when
 * that changes.
 */
const TopBar = observer(() => {
  const isMac = useInject(isMacInjectable);
  // Dividing by this cancels the zoom. A height of 40 at factor 1.25 becomes 32 CSS pixels, which
  // the page then draws as 40 again.
  const zoomFactor = useInject(pageZoomFactorReactiveInjectionToken).get();

  return (
    <div className="TopBar" style={isMac ? getStyleForMac(zoomFactor) : {}}>
      <div>
        <ContributedItems
          surface="top-bar-left-item"
          token={leftItemInjectionToken}
          itemProps={{}}
        />
      </div>
      <div>
        <ContributedItems
          surface="top-bar-right-item"
          token={rightItemInjectionToken}
          itemProps={{}}
        />
      </div>
    </div>
  );
});

export const topBarInjectable = getInjectable({
  id: "root-layout",
  injectionToken: rootLayoutTopComponentInjectionToken,
  // Gives the component itself, not an element, for the layout to render.
  instantiate: () => TopBar,
});

/**
 * The 36px height and the 8px left padding hold only where no inline style overrides them, so not
 * on a Mac. The anchor name lets other elements position themselves against the bar.
 */
export const topBarStylesheet = asStylesheet({
  id: "workspace/top-bar",
  css: `
.TopBar {
  display: flex;
  grid-area: top-bar;
  justify-content: space-between;
  height: 36px;
  padding: 0 8px;
  border-bottom: 1px solid var(--borderColor);
  background: var(--backgroundPrimary);
  anchor-name: ${windowTitleBarAnchorName};

  > div { display: flex; align-items: center; gap: 4px; min-width: 0; }
}
`,
});
