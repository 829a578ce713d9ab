/*
 * Renders the welcome page and contributes it to the main view as a tab type, along with how the
 * tab history treats it. The page shows up to three groups side by side: contributed items to
 * start with, fixed links to documentation, and help links whose addresses come from build
 * settings. A group with nothing to offer disappears along with its heading.
 */
import { observer } from "mobx-react";
import { useContributions } from "#core/container/components/use-contributions.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { buildSettingInjectionToken } from "#core/platform/contracts.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { isEnabled } from "#core/utilities/contributions/contributions.ts";
import { getReadableText } from "#core/utilities/texts/readable-colors.ts";
import { HomeIcon } from "#ui/components/icons/named-icons.tsx";
import { QuickAccessLink } from "#ui/components/links/links.tsx";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import { mainViewItemInjectionToken } from "#workspace/main-view/contracts.ts";
import { asTabTypeInHistory } from "#workspace/main-view-history/contracts.ts";
import { welcomeItemInjectionToken, welcomeTabType } from "../contracts.ts";

/**
 * The url also serves as the React key, so it has to be unique within a group.
 */
type WebLink = { readonly header: string; readonly url: string };

const toLearn: readonly WebLink[] = [
  { header: "Kubernetes documentation", url: "https://kubernetes.io/docs/home/" },
  {
    header: "kubectl quick reference",
    url: "https://kubernetes.io/docs/reference/kubectl/quick-reference/",
  },
  { header: "Helm documentation", url: "https://helm.sh/docs/" },
];

const LinkGroup = ({
  header,
  links,
}: {
  readonly header: string;
  readonly links: readonly WebLink[];
}) => {
  // Links without a url are dropped before counting. If neither help setting has a value, both
  // links go, the length is 0 and the group isn't rendered.
  const offered = links.filter(({ url }) => url);

  return (
    offered.length > 0 && (
      <section>
        <h2>{header}</h2>
        {offered.map((link) => (
          <QuickAccessLink key={link.url} to={link.url}>
            {link.header}
          </QuickAccessLink>
        ))}
      </section>
    )
  );
};

/**
 * The settings are read by hooks inside the array, so both calls have to stay unconditional.
 * Leaving out a link is the business of `LinkGroup`.
 */
const HelpLinks = () => (
  <LinkGroup
    header="Help"
    links={[
      { header: "Ostrel Forums", url: useInject(buildSettingInjectionToken, "OSTREL_FORUM") },
      {
        header: "Report an issue",
        url: useInject(buildSettingInjectionToken, "OSTREL_ISSUE_TRACKER"),
      },
    ]}
  />
);

/**
 * An item's `isEnabled` may be reactive, and as an observer this group can follow it. Each item
 * has an error boundary of its own, so one that fails to render doesn't take the others down.
 */
const StartItems = observer(() => {
  const items = useContributions(welcomeItemInjectionToken).filter(isEnabled);

  return (
    items.length > 0 && (
      <section>
        <h2>Start</h2>
        {items.map(({ id, Component }) => (
          <ContributionErrorBoundary
            key={id}
            surface="welcome-item"
            id={id}
            Contribution={Component}
          />
        ))}
      </section>
    )
  );
});

const WelcomePage = () => (
  <div className="WelcomePage">
    <div>
      <img src="/icon.svg" alt="" />
      <h1>Ostrel, at home in every cluster</h1>
      <div className="columns">
        <StartItems />
        <LinkGroup header="Learn" links={toLearn} />
        <HelpLinks />
      </div>
    </div>
  </div>
);

export const welcomeTabInjectable = getInjectable({
  id: "welcome-tab",
  injectionToken: mainViewItemInjectionToken,
  // The type has to be the constant that the opening of the first tab passes when it creates one;
  // otherwise that request wouldn't match this item.
  instantiate: () => ({
    type: welcomeTabType,
    title: "Welcome",
    icon: () => <HomeIcon $size="m" />,
    content: WelcomePage,
  }),
});

/**
 * The page takes no props, so there is no input to keep for opening it again.
 */
export const welcomeTabInHistory = asTabTypeInHistory({
  tabType: welcomeTabType,
  singleInstance: true,
  opensAfresh: true,
});

/**
 * Three columns of 180px with two gaps of 32px need 604px, which fits into the 760px maximum. In
 * less space than that, columns wrap onto a further row.
 */
export const welcomeStylesheet = asStylesheet({
  id: "workspace/welcome",
  css: `
.WelcomePage {
  display: flex;
  flex: 1;
  overflow: auto;
  padding: 32px;

  > div { width: 100%; max-width: 760px; margin: auto; }
  img { width: 56px; height: 56px; }
  h1 { margin: 16px 0 32px; color: var(--textColorAccent); font-size: 24px; }
  h2 { margin-bottom: 8px; color: var(--textColorAccent); font-size: 14px; font-weight: 600; }

  .columns { display: flex; flex-wrap: wrap; gap: 32px; }

  section {
    display: flex;
    flex: 1 1 180px;
    flex-direction: column;
    align-items: flex-start;
    gap: 8px;
  }

  /* Links keep a distance by themselves. */
  section > div { margin: -5px 0; }

  section > button {
    display: inline-flex;
    align-items: center;
    gap: 4px;
    color: ${getReadableText("var(--linkColor)")};
    text-align: left;

    &:hover { color: ${getReadableText("var(--linkHoverColor)")}; }
    .Icon { opacity: 0.6; }
  }
}
`,
});
