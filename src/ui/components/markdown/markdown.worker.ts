import rehypeRaw from "rehype-raw";
import rehypeSanitize from "rehype-sanitize";
import remarkGfm from "remark-gfm";
import remarkParse from "remark-parse";
import remarkRehype from "remark-rehype";
import { unified } from "unified";
import type { MarkdownToRead } from "./read-markdown.ts";

// Reads Markdown as the page itself would, for texts that may take it long.

const processor = unified()
  .use(remarkParse)
  .use(remarkGfm)
  .use(remarkRehype, { allowDangerousHtml: true })
  .freeze();

const processorForHtml = processor().use(rehypeRaw).use(rehypeSanitize);

addEventListener("message", ({ data }: MessageEvent<MarkdownToRead>) => {
  const reading = data.withHtml ? processorForHtml : processor;
  postMessage(reading.runSync(reading.parse(data.text)));
});

// Loading takes its time, which is not the text's.
postMessage("ready");
