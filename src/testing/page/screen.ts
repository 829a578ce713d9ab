import type { ReactElement } from "react";
import { type RenderResult, render } from "vitest-browser-react";
import type { Container } from "#core/container/di.ts";
import type { Feature } from "#core/container/features/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import { renderInjectionToken } from "#workspace/window-root/contracts.ts";
import { reactApplicationFeature } from "#workspace/window-root/page/feature.ts";
import { substitute } from "../overrides.ts";
import { discoverFor } from "./discovery.ts";
import { selectFor } from "./select.ts";

/** The features that a window needs to be seen. */
export const shownWindowFeatures: readonly Feature[] = [
  reactApplicationFeature,
  elementComponentFeature,
];

export type Screen = ReturnType<typeof createScreen>;

/** Where a test sees and uses what the window with this container shows, each time it is started. */
export const createScreen = (di: Container | undefined) => {
  let rendered: RenderResult | undefined;

  if (di) {
    substitute(di, renderInjectionToken, async (element: ReactElement) => {
      rendered = await render(element);

      return rendered.unmount;
    });
  }

  const discover = discoverFor(() => rendered);

  return { getRendered: () => rendered, discover, select: selectFor(discover) };
};
