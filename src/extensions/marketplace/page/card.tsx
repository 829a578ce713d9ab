/*
 * Draws one listing as a card with its pictures, name, publisher, description, download count,
 * license and buttons. Whatever has to be fetched waits until the card has first come into view:
 * until then the banner and the icon get no source and the count is not mounted. A click on the
 * name hands the listing to whoever renders the card, while a right click opens the menu of the
 * extension. A badge marks what the application's makers have published, which is judged by the
 * email of the publisher and a setting of the build.
 */
import { observer } from "mobx-react";
import { useEffect, useState } from "react";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import { buildSettingInjectionToken } from "#core/platform/contracts.ts";
import {
  ExtensionSourceBanner,
  ExtensionSourceIcon,
} from "#extensions/package-files/page/contracts.ts";
import type { Listing } from "#extensions/registry/contracts.ts";
import { dropDownMenu } from "#ui/components/drop-down-menu/contracts.ts";
import { StarIcon } from "#ui/components/icons/named-icons.tsx";
import { Badge } from "#ui/components/indicators/badge.tsx";
import { takesClicksAround } from "#ui/elements/clicks-around.ts";
import { ClickableDiv, Div, P, Span } from "#ui/elements/elements.ts";
import { publicExtensionMenuKind } from "../contracts.ts";
import { PublicExtensionButtons } from "./action-buttons.tsx";
import { TotalDownloads } from "./downloads.tsx";
import { browseViewOrigin } from "./filters.ts";

/** Whether the application's makers have published an extension. */
export const isByMakersInjectable = make("public-extension-is-by-makers", (di) => {
  // An empty setting turns the check off, so no listing then counts as published by the makers.
  const domain = di.inject(buildSettingInjectionToken, "OSTREL_MAKER_EMAIL_DOMAIN");

  // The @ belongs to the compared ending, so neither a subdomain nor a longer domain with the same
  // last letters matches. The comparison heeds upper and lower case. A listing without an email is
  // treated as having an empty one, which can't end that way.
  return ({ publisherEmail = "" }: Pick<Listing, "publisherEmail">): boolean =>
    domain !== "" && publisherEmail.endsWith(`@${domain}`);
});

/** Pictures and counts are fetched once they are to be seen. */
const useHasBeenSeen = () => {
  // Kept as state and not as a ref, because setting it renders again and so lets the effect below
  // run once the element is there.
  const [element, setElement] = useState<HTMLElement | null>(null);
  // Goes from false to true and never back, so pictures stay when the card is scrolled out of
  // view.
  const [hasBeenSeen, setHasBeenSeen] = useState(false);

  useEffect(() => {
    // Nothing is left to watch for once the card was seen, and nothing can be watched before it is
    // mounted.
    if (!element || hasBeenSeen) {
      return;
    }

    // Within this effect the name hides the observer of mobx-react.
    const observer = new IntersectionObserver(([entry]) => {
      if (entry?.isIntersecting) {
        setHasBeenSeen(true);
      }
    });
    observer.observe(element);

    // Runs on unmounting, but also as soon as hasBeenSeen turns true, since that is a dependency.
    // Watching therefore ends at the first sight.
    return () => observer.disconnect();
  }, [element, hasBeenSeen]);

  return { setElement, hasBeenSeen };
};

/**
 * The card can take the focus from code but is no stop for the Tab key. Its right-click menu and
 * its buttons carry the same origin, so what is done through either counts as done from the browse
 * view.
 */
export const PublicExtensionCard = getInjectableComponent<{
  readonly listing: Listing;
  /**
   * What this returns is ignored, also when it is a promise.
   */
  readonly onDetails: (listing: Listing) => unknown;
}>({
  id: "public-extension-card",
  Component: observer(({ listing, onDetails }) => {
    const { name, version, description, publisher, license } = listing;
    const isByMakers = useInject(isByMakersInjectable)(listing);
    const { setElement, hasBeenSeen } = useHasBeenSeen();
    // While this is undefined, the banner and the icon are mounted without knowing which package
    // to show, so they hold their place in the layout.
    const source = hasBeenSeen ? { name, version } : undefined;

    // Publisher and license are left out where they are empty. The description is cut after three
    // lines, and the automatic left margin keeps the buttons at the right edge whether or not a
    // count and a license stand before them.
    return (
      <ClickableDiv
        $ref={setElement}
        role="group"
        aria-label={name}
        tabIndex={-1}
        $relative
        $flex={{ direction: "vertical" }}
        $border={{ width: "xxs", radius: "ml", color: { normal: "grey60", hover: "grey30" } }}
        $backgroundColor="backgroundSecondary"
        $overflow="hidden"
        $dropDownMenu={dropDownMenu(publicExtensionMenuKind, {
          openOn: "right-click",
          data: { name, uiOrigin: browseViewOrigin },
        })}
      >
        <Div $relative $backgroundColor="grey80" $style={{ aspectRatio: "2.6" }} $overflow="hidden">
          <ExtensionSourceBanner source={source} />
          {isByMakers && (
            <Badge
              label={<StarIcon $size="s" />}
              $tooltip="Published by the makers of Ostrel"
              $style={{ position: "absolute", zIndex: 1, top: 8, right: 8 }}
            />
          )}
        </Div>
        <Div $flex={{ direction: "vertical", gap: "s" }} $flexChild $padding="s">
          <Div $flex={{ verticalAlign: "center", gap: "s" }}>
            <ExtensionSourceIcon source={source} $size="5xl" />
            <Div $flex={{ direction: "vertical", gap: "3xs" }} $flexChild="shrinkable">
              <ClickableDiv
                $font={{ bold: "600", forceWrap: true }}
                $color="textHighlight"
                $className={takesClicksAround}
                $onClick={() => void onDetails(listing)}
              >
                {name}
              </ClickableDiv>
              {publisher && (
                <Span $font={{ size: "xs", textOverflow: "ellipsis" }}>{publisher}</Span>
              )}
            </Div>
          </Div>
          <P
            $flexChild
            $font={{ lineHeight: "normal", forceWrap: true }}
            $style={{
              display: "-webkit-box",
              WebkitBoxOrient: "vertical",
              WebkitLineClamp: 3,
              overflow: "hidden",
              flex: "1 0 auto",
            }}
          >
            {description}
          </P>
          <Div
            $flex={{ verticalAlign: "center", gap: "xs", wrap: true }}
            $font={{ size: "xs" }}
            $height={{ min: "3xl" }}
          >
            <Div $relative $flexChild="fixed">
              {hasBeenSeen && <TotalDownloads name={name} uiOrigin={browseViewOrigin} />}
            </Div>
            {license && (
              <Span $flexChild="shrinkable" $font={{ textOverflow: "ellipsis" }}>
                · {license}
              </Span>
            )}
            <Div $relative $style={{ marginLeft: "auto" }}>
              <PublicExtensionButtons
                isCompact
                name={name}
                description={description}
                uiOrigin={browseViewOrigin}
              />
            </Div>
          </Div>
        </Div>
      </ClickableDiv>
    );
  }),
});
