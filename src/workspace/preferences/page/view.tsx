/*
 * Renders the preferences tab: a navigation with the groups of pages on one side, the blocks of
 * the shown page on the other. A click on a link stores the page's `pathId`, the shown page is
 * computed anew from it, and the observers here render again. Scrolling to a section is a separate
 * path, in which the open page watches a shared box for an id, scrolls there and empties the box.
 */
import { autorun, runInAction } from "mobx";
import { observer } from "mobx-react";
import { useEffect, useRef } from "react";
import { forUserAlone } from "#core/ai-tool-driving/contracts.ts";
import { useContributions } from "#core/container/components/use-contributions.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { useUnmovedItems } from "#core/container/components/use-unmoved-items.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { SettingsIcon } from "#ui/components/icons/named-icons.tsx";
import { Heading } from "#ui/components/layout/headings.tsx";
import { Button, Div } from "#ui/elements/elements.ts";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import { mainViewItemInjectionToken } from "#workspace/main-view/contracts.ts";
import { asTabTypeInHistory } from "#workspace/main-view-history/contracts.ts";
import {
  type PreferenceNavigationItem,
  pendingSectionIdInjectionToken,
  preferencePageItemInjectionToken,
  preferencesTabType,
} from "../contracts.ts";
import {
  type GroupWithPages,
  openPreferencePageInjectable,
  pagesByGroupInjectable,
  shownPageInjectable,
} from "./pages.ts";

type OfPage = { readonly page: PreferenceNavigationItem };

/**
 * A page brings either `label`, which is plain text, or `Label`, a component. The component gets
 * an error boundary, so that one name that throws doesn't take the navigation or the heading down
 * with it.
 */
const Name = ({ page }: OfPage) =>
  "label" in page ? (
    page.label
  ) : (
    <ContributionErrorBoundary
      surface="preference-page-name"
      id={page.id}
      Contribution={page.Label}
    />
  );

const PageLink = observer(({ page }: OfPage) => {
  const openPage = useInject(openPreferencePageInjectable);
  // While no page is shown the right side is undefined, and no link is marked.
  const isShown = page.pathId === useInject(shownPageInjectable).get()?.pathId;

  return (
    <Button
      aria-current={isShown}
      $height="3xl"
      $padding={{ horizontal: "s" }}
      $border={{ radius: "m" }}
      $font={{ size: "s", textOverflow: "ellipsis" }}
      $textAlign="left"
      $color={isShown ? "textHighlight" : "textDefault"}
      $backgroundColor={isShown ? "grey70" : { hover: "grey80" }}
      $onClick={() => openPage(page.pathId)}
    >
      <Name page={page} />
    </Button>
  );
});

const Group = ({ label, pages: allPages }: GroupWithPages) => {
  // The list to render is the one that the hook returns, not `allPages`, and its handlers belong
  // on the element around the links.
  const [pages, handlers] = useUnmovedItems(allPages);

  return (
    <Div className="group" {...handlers}>
      {label && <Heading.Subsection>{label}</Heading.Subsection>}
      {pages.map((page) => (
        <PageLink key={page.id} page={page} />
      ))}
    </Div>
  );
};

const Pages = observer(() => (
  <nav aria-label="Preferences">
    {useInject(pagesByGroupInjectable)
      .get()
      .map((group) => (
        <Group key={group.id} {...group} />
      ))}
  </nav>
));

const Page = observer(({ page }: OfPage) => {
  const pendingSectionId = useInject(pendingSectionIdInjectionToken);
  const content = useRef<HTMLDivElement>(null);

  // An `autorun` follows the box without a render, so a section that is asked for while its page
  // is already open is found as well. Its disposer is returned as the cleanup of the effect, so a
  // page that has gone stops listening.
  useEffect(
    () =>
      autorun(() => {
        // Read before anything else, so that the box is tracked even if there is nothing to scroll
        // to. An id that isn't found stays in the box, and the page that mounts next tries it
        // again.
        const id = pendingSectionId.get();
        // Without the escape, an id such as "a.b" would be read as the id "a" with the class "b".
        const section = id && content.current?.querySelector(`#${CSS.escape(id)}`);

        if (section) {
          section.scrollIntoView({ behavior: "smooth" });
          // Emptied so that the same section can be asked for again: setting a box to the value it
          // already has notifies nobody. This write runs the `autorun` once more, which then finds
          // no id and ends.
          runInAction(() => pendingSectionId.set(undefined));
        }
      }),
    [pendingSectionId],
  );

  // The blocks are looked up by the kind of the page, so any feature can add to it. Their wrappers
  // carry the attributes for the user alone, and `display: contents` keeps them out of the layout:
  // what a block renders is itself laid out by `.blocks`, with its gap.
  return (
    <Div ref={content} className="blocks">
      <Heading.Page>
        <Name page={page} />
      </Heading.Page>
      {useContributions(preferencePageItemInjectionToken.for(page.kind)).map(
        ({ id, Component, isForUserAlone }) => (
          <Div key={id} $style={{ display: "contents" }} {...(isForUserAlone && forUserAlone)}>
            <ContributionErrorBoundary
              surface="preference-page-item"
              id={id}
              Contribution={Component}
            />
          </Div>
        ),
      )}
    </Div>
  );
});

/**
 * The key makes React mount a new `Page` when another one is shown, so its effect starts with the
 * new content in place.
 */
const Preferences = observer(() => {
  const page = useInject(shownPageInjectable).get();

  return (
    <div className="Preferences">
      <div>
        <Pages />
        {page && <Page key={page.id} page={page} />}
      </div>
    </div>
  );
});

export const preferencesTabInjectable = getInjectable({
  id: "preferences-tab",
  injectionToken: mainViewItemInjectionToken,
  instantiate: () => ({
    type: preferencesTabType,
    title: "Preferences",
    icon: () => <SettingsIcon $size="m" />,
    content: Preferences,
  }),
});

export const preferencesTabInHistory = asTabTypeInHistory({
  tabType: preferencesTabType,
  singleInstance: true,
  opensAfresh: true,
});

/**
 * `container-type` makes the query at the end measure the width of the tab and not of the window.
 * An element can't be styled by a query on itself, so the rules in there address descendants of
 * `.Preferences`.
 */
export const preferencesStylesheet = asStylesheet({
  id: "workspace/preferences",
  css: `
.Preferences {
  container-type: inline-size;
  overflow: auto;
  width: 100%;
  height: 100%;
  padding: 32px;

  > div { display: flex; gap: 32px; max-width: 960px; }

  nav { flex: none; width: 200px; }
  .group { display: flex; flex-direction: column; gap: 4px; margin-bottom: 16px; }
  .blocks { display: flex; flex: 1; flex-direction: column; gap: 24px; min-width: 0; }
}

/* Beside another group of tabs there is no room for two columns. */
@container (width < 560px) {
  .Preferences {
    > div { flex-direction: column; }
    nav { width: auto; }
    .group { flex-flow: row wrap; }
  }
}
`,
});
