import { memo } from "react";
import { BrowserLink } from "#ui/components/links/links.tsx";
import { Markdown } from "#ui/components/markdown/markdown.tsx";
import { aiChatAssistantMessageMarkdownKind } from "../contracts.ts";
import { splitIntoBlocks } from "../markdown-blocks.ts";

/** A picture would be loaded from whatever address a model was talked into, with all that it has read. */
const PictureAddress = ({ src = "" }: { readonly src?: unknown }) => (
  <BrowserLink to={String(src)} $style={{ display: "inline" }}>
    {String(src)}
  </BrowserLink>
);

const components = { img: PictureAddress };

const Block = memo(({ text }: { readonly text: string }) => (
  <Markdown className={aiChatAssistantMessageMarkdownKind} components={components}>
    {text}
  </Markdown>
));

/** The text of a model, of which only the last part is drawn anew while it writes on. */
export const AssistantText = ({ text }: { readonly text: string }) =>
  splitIntoBlocks(text).map((block, index) => <Block key={index} text={block} />);
