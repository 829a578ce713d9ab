/*
 * Lays out a settings page as an optional navigation column beside a scrolling content area, and
 * holds the CSS for both. On mount it scrolls to the element that the address's hash names and
 * starts listening for Escape on the window; on unmount it stops listening.
 */
import { type ComponentProps, type ReactNode, useEffect, useRef } from "react";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { addWindowEventListener } from "#core/utilities/page/event-listeners.ts";
import { cssNames } from "#core/utilities/texts/css-names.ts";

export type SettingLayoutProps = ComponentProps<"div"> & {
  readonly navigation?: ReactNode;
  /** Called on Escape. */
  readonly back?: ((event: KeyboardEvent) => void) | undefined;
  readonly provideBackButtonNavigation?: boolean | undefined;
  readonly contentGaps?: boolean | undefined;
  readonly contentClass?: string | undefined;
};

/** A page of settings that fills the view, beside its own navigation. */
export const SettingLayout = ({
  navigation,
  back,
  provideBackButtonNavigation = true,
  contentGaps = true,
  contentClass,
  className,
  children,
  ...props
}: SettingLayoutProps) => {
  // The effect below runs once per mount, so its handler would keep the first render's `back`.
  // Writing the ref on each render lets it call the latest one without listening anew.
  const latest = useRef({ back, provideBackButtonNavigation });
  latest.current = { back, provideBackButtonNavigation };

  useEffect(() => {
    const { hash } = window.location;
    // `slice(1)` drops the "#", and decoding turns `#my%20id` into `my id`. Without a matching
    // element nothing scrolls.
    document.getElementById(decodeURIComponent(hash.slice(1)))?.scrollIntoView();

    const stop = addWindowEventListener("keydown", (event) => {
      // Escape is stopped here even when no `back` is given. With `provideBackButtonNavigation`
      // set to false it passes on untouched.
      if (event.code === "Escape" && latest.current.provideBackButtonNavigation) {
        event.stopPropagation();
        latest.current.back?.(event);
      }
    });

    return () => {
      stop();
    };
  }, []);

  return (
    <div {...props} className={cssNames("SettingLayout", className)}>
      {navigation && <nav>{navigation}</nav>}
      <div id="ScrollSpyRoot">
        <div className={cssNames("content", contentClass, contentGaps && "flex column gaps")}>
          {children}
        </div>
      </div>
    </div>
  );
};

export const settingLayoutStylesheet = asStylesheet({
  id: "ui/components/layout/setting-layout.css",
  css: `
.SettingLayout {
  display: flex;
  width: 100%;
  height: 100%;
  background: var(--settingsBackground);
  color: var(--settingsColor);

  > nav {
    flex: none;
    width: 218px;
    overflow: auto;
    border-right: 1px solid var(--borderColor);
    background: var(--backgroundPrimary);
  }

  > #ScrollSpyRoot { flex: 1; min-width: 0; overflow: auto; }

  .content {
    min-width: 330px;
    max-width: 740px;
    margin: 0 auto;
    padding: 40px 20px;
    --flex-gap: 24px;
  }
}
`,
});
