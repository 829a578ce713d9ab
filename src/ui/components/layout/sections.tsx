/*
 * Builds pages from vertical stacks: a group spaces its blocks by "xl", and a block its contents
 * by "xs". Titles are the shared headings, one level smaller in blocks than in groups.
 */
import type { ComponentProps } from "react";
import { Div } from "#ui/elements/elements.ts";
import { Heading } from "./headings.tsx";

// The pages of preferences are groups of blocks, of which each is about one thing.

type DivProps = ComponentProps<typeof Div>;

const Separator = (props: DivProps) => (
  <Div role="separator" $border={{ top: { width: "xxs", color: "grey60" } }} {...props} />
);

/** `<SectionBlock><SectionBlock.Title>Theme</SectionBlock.Title><Select … /></SectionBlock>` */
export const SectionBlock = Object.assign(
  (props: DivProps) => <Div $flex={{ direction: "vertical", gap: "xs" }} {...props} />,
  {
    Title: Heading.Subsection,
    Content: (props: DivProps) => (
      <Div $flex={{ direction: "vertical", gap: "xs" }} $color="textDefault" {...props} />
    ),
  },
);

export const SectionGroup = Object.assign(
  (props: DivProps) => <Div $flex={{ direction: "vertical", gap: "xl" }} {...props} />,
  { Title: Heading },
);

export const SectionBlockSeparator = (props: DivProps) => <Separator {...props} />;

/**
 * Adds a margin of its own, unlike the separator between blocks. A $margin from the caller
 * replaces it.
 */
export const SectionGroupSeparator = (props: DivProps) => (
  <Separator $margin={{ vertical: "xl" }} {...props} />
);
