/*
 * Draws a label with its value below, as a link if there is an address and as plain text
 * otherwise, and with a button for copying if there is something to copy. What is shown, linked
 * and copied are separate props, so a shortened address can still open and copy in full.
 */
import { getInjectableComponent2 } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { copyToClipboardInjectionToken } from "#core/desktop-operations/contracts.ts";
import { IconButton } from "#ui/components/buttons/icon-button.tsx";
import { ContentCopyIcon } from "#ui/components/icons/named-icons.tsx";
import { BrowserLink } from "#ui/components/links/links.tsx";
import { Div, Span } from "#ui/elements/elements.ts";
import { ExtensionFact } from "./contracts.ts";

const shorten = (address = "") => address.replace(/^https?:\/\/(?:www\.)?/, "").replace(/\/$/, "");

export const extensionFact = getInjectableComponent2({
  id: "extension-fact-component",
  injectionToken: ExtensionFact,
  // The default of children reads to, which therefore has to stand before it in this pattern. It
  // applies only to undefined, so an empty text stays empty.
  Component: ({ label, to, onLinkOpened, copied, children = shorten(to) }) => {
    const copy = useInject(copyToClipboardInjectionToken);

    return (
      <Div $flex={{ direction: "vertical" }}>
        <span>{label}</span>
        <Div $flex={{ verticalAlign: "center", gap: "xxs" }}>
          {to ? (
            <BrowserLink
              to={to}
              $tooltip={to}
              $flexChild="shrinkable"
              $font={{ underline: true, textOverflow: "ellipsis" }}
              {...(onLinkOpened && { onLinkOpened })}
            >
              {children}
            </BrowserLink>
          ) : (
            <Span
              $color="textHighlight"
              $tooltip={children}
              $flexChild="shrinkable"
              $font={{ textOverflow: "ellipsis" }}
            >
              {children}
            </Span>
          )}
          {copied && (
            <IconButton
              Icon={ContentCopyIcon}
              iconSize="m"
              label={to ? "Copy the address" : "Copy"}
              $onClick={() => copy(copied)}
            />
          )}
        </Div>
      </Div>
    );
  },
});
