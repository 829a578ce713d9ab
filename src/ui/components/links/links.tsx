/*
 * Draws a button with the role of a link, whose click hands the address to an injected opener
 * instead of navigating the page. A second component wraps it as one line of a list, with an arrow
 * behind the text.
 */
import type { ComponentProps } from "react";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { openLinkInBrowserInjectionToken } from "#core/desktop-operations/contracts.ts";
import { Button, Div, Span } from "#ui/elements/elements.ts";

export type BrowserLinkProps = ComponentProps<typeof Button> & {
  readonly to: string;
  /** Called once the page is open. */
  readonly onLinkOpened?: ((url: string) => unknown) | undefined;
};

/** Opens a page in the system's browser: `<BrowserLink to={docsUrl}>Learn more</BrowserLink>` */
export const BrowserLink = getInjectableComponent<BrowserLinkProps>({
  id: "browser-link",
  // The remaining props are spread last, so a caller can replace the colour or font. A `$onClick`
  // among them would replace the opening of `to` as well.
  Component: ({ to, onLinkOpened, ...props }) => {
    const openLinkInBrowser = useInject(openLinkInBrowserInjectionToken);

    return (
      <Button
        role="link"
        data-browser-link-test
        $color="link"
        $textAlign="left"
        $font={{ underline: true }}
        $onClick={async () => {
          // An empty address makes the click do nothing. If opening rejects, `onLinkOpened` isn't
          // called.
          if (to) {
            await openLinkInBrowser(to);
            await onLinkOpened?.(to);
          }
        }}
        {...props}
      />
    );
  },
});

/** A line of a list of links. */
export const QuickAccessLink = ({ to, onLinkOpened, children }: BrowserLinkProps) => (
  <Div $style={{ maxWidth: 300, padding: "5px 0" }}>
    <BrowserLink
      to={to}
      onLinkOpened={onLinkOpened}
      $color={{ normal: "textDefault", hover: "textHighlight" }}
      $font
    >
      {children}
      <Span $style={{ marginLeft: 5 }}> »</Span>
    </BrowserLink>
  </Div>
);
