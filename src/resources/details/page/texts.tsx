/*
 * Small pieces of text for the details: a button that looks like a link and opens a page outside
 * the app, and a timestamp given both as an age and as a date.
 */
import { useInject } from "#core/container/components/use-inject.ts";
import { openLinkInBrowserInjectionToken } from "#core/desktop-operations/contracts.ts";
import { LocaleDate, ReactiveDuration } from "#ui/components/texts/dates.tsx";
import { Button, Span } from "#ui/elements/elements.ts";

/** Leads to a page in the system's browser. */
export const ExternalUrl = ({
  url,
  label = url,
}: {
  readonly url: string;
  /**
   * Left out or undefined, it falls back to the address itself.
   */
  readonly label?: string | undefined;
}) => {
  const openLinkInBrowser = useInject(openLinkInBrowserInjectionToken);

  return (
    <Button
      $color="link"
      $font={{ underline: true }}
      $onClick={() => {
        // The click does not wait for the browser, and the result of the call is dropped.
        void openLinkInBrowser(url);
      }}
    >
      {label}
    </Button>
  );
};

/** "5m 12s ago (Jan 01, 2027, 3:32:23 PM UTC)" */
export const KubeResourceTimestamp = ({ timestamp }: { readonly timestamp: string }) => (
  <Span>
    <ReactiveDuration timestamp={timestamp} compact={false} /> ago (<LocaleDate date={timestamp} />)
  </Span>
);
