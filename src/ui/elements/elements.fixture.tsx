/*
 * Renders content for tests inside a container of its own, with the stylesheets and theme colours
 * that the registered features provide. The features have to be registered before the first
 * rendering, which collects the stylesheets from the container. Colours are set on the root
 * element of the document, outside of what React renders, so changing the theme renders nothing
 * again.
 */
import type { ReactNode } from "react";
import { render } from "vitest-browser-react";
import { DiContextProvider } from "#core/container/components/use-inject.ts";
import { createContainer } from "#core/container/container.ts";
import type { Feature } from "#core/container/features/feature.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import { type PlatformFacts, platformFactsInjectionToken } from "#core/platform/contracts.ts";
import { stylesheetInjectionToken } from "#core/stylesheets/contracts.ts";
import { ostrelThemeDeclarationInjectionToken } from "#settings/themes/contracts.ts";
import { themeFeature } from "#settings/themes/feature.ts";
import { baseStylesheetsFeature } from "#settings/themes/page/feature.ts";
import { elementComponentFeature } from "./feature.ts";

const platformFactsInjectable = getInjectable2({
  id: "platform-facts",
  injectionToken: platformFactsInjectionToken,
  // The outer function creates the injectable's value, which is itself a function that gives the
  // facts. Of these only `platform` is filled in, and the cast lets the rest be absent.
  instantiate: () => () => ({ platform: "linux" }) as PlatformFacts,
});

/** Renders elements in a page with all styles that they have in a window, and what components need besides. */
export const renderElements = async (content: ReactNode, ...features: readonly Feature[]) => {
  const di = createContainer("test");
  registerFeature(di, baseStylesheetsFeature, themeFeature, elementComponentFeature, ...features);
  di.register(platformFactsInjectable);

  // Used for the first rendering and for later ones alike. With the same tree around the content,
  // React keeps the elements that are there.
  const getWindow = (shown: ReactNode) => (
    <DiContextProvider value={di}>
      <style>{di.injectMany(stylesheetInjectionToken).map(({ css }) => css)}</style>
      {shown}
    </DiContextProvider>
  );
  const screen = await render(getWindow(content));

  // Writes each colour as a custom property: `grey100` becomes `--grey100`. Properties that the
  // new theme doesn't name keep their earlier value.
  const showTheme = (type: "dark" | "light") => {
    const theme = di
      .injectMany(ostrelThemeDeclarationInjectionToken)
      .find((found) => found.type === type);

    for (const [name, value] of Object.entries(theme?.colors ?? {})) {
      document.documentElement.style.setProperty(`--${name}`, value);
    }

    document.documentElement.style.colorScheme = type;
  };

  showTheme("dark");

  return {
    ...screen,
    di,
    showTheme,
    // Has to come after `...screen`, whose own `rerender` would show the content without container
    // and styles.
    rerender: (changed: ReactNode) => screen.rerender(getWindow(changed)),
  };
};
