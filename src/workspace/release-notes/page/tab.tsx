/*
 * Renders the release notes tab: an article for each registered release, the newest on top, with a
 * section for each of its items. The releases come from a reactive list of everything registered
 * under their token, so the tab follows when one is added or removed. The tab itself is
 * contributed to the main view, and a second entry under the same type describes it to the
 * history.
 */
import dayjs from "dayjs";
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { MedalIcon } from "#ui/components/icons/named-icons.tsx";
import { Heading } from "#ui/components/layout/headings.tsx";
import { mainViewItemInjectionToken } from "#workspace/main-view/contracts.ts";
import { asTabTypeInHistory } from "#workspace/main-view-history/contracts.ts";
import {
  type ReleaseNoteItem,
  releaseNotesInjectionToken,
  releaseNotesTabType,
} from "../contracts.ts";
import { ReleaseNoteThumbnail } from "./thumbnail.tsx";

/**
 * An item without a picture, such as the closing one about the forum, goes straight from header to
 * text. The text sits in a `div` because descriptions bring their own paragraphs.
 */
const Item = ({ header, image, description }: ReleaseNoteItem) => (
  <section>
    <Heading>{header}</Heading>
    {image && <ReleaseNoteThumbnail image={image} header={header} />}
    <div className="description">{description}</div>
  </section>
);

/**
 * Comparing `other` with `one` reverses the order: "2026-11-20" comes before "2026-10-05".
 * `toSorted` makes a copy, so the shared list is left as it was. The date is also the key of the
 * article, so each release needs a date of its own. Readers see it as "November 20, 2026", while
 * `dateTime` keeps the form for machines.
 */
const ReleaseNotes = observer(() => {
  const releases = useInject(computedInjectManyInjectionToken)(releaseNotesInjectionToken);

  return (
    <div className="ReleaseNotes">
      {releases
        .get()
        .toSorted((one, other) => other.date.localeCompare(one.date))
        .map(({ date, items }) => (
          <article key={date}>
            <header>
              <Heading.Page>What's new in Ostrel</Heading.Page>
              <time dateTime={date}>{dayjs(date).format("MMMM D, YYYY")}</time>
            </header>
            {items.map((item) => (
              <Item key={item.header} {...item} />
            ))}
          </article>
        ))}
    </div>
  );
});

export const releaseNotesTabInjectable = getInjectable({
  id: "release-notes-tab",
  injectionToken: mainViewItemInjectionToken,
  instantiate: () => ({
    type: releaseNotesTabType,
    title: "Release Notes",
    icon: () => <MedalIcon $size="m" />,
    content: ReleaseNotes,
  }),
});

export const releaseNotesTabInHistory = asTabTypeInHistory({
  tabType: releaseNotesTabType,
  singleInstance: true,
  opensAfresh: true,
});

export const releaseNotesStylesheet = asStylesheet({
  id: "workspace/release-notes",
  css: `
.ReleaseNotes {
  overflow: auto;
  width: 100%;
  height: 100%;
  padding: 32px;

  article { display: flex; flex-direction: column; gap: 32px; max-width: 760px; margin: 0 auto 48px; }
  header { display: flex; flex-direction: column; gap: 8px; }
  section { display: flex; flex-direction: column; gap: 12px; }
  .description { line-height: 1.6; }
  .description p + p { margin-top: 8px; }
  .description b { color: var(--textColorAccent); }
}
`,
});
