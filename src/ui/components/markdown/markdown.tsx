/*
 * Renders Markdown and picks how to draw each link by its scheme. Short texts without HTML go
 * straight through react-markdown during render; others are first read into a tree by a worker,
 * through `readMarkdown`, and react-markdown then only draws that tree. Both ways get the same
 * options, so links and component overrides work alike in them.
 */
import type { Root } from "hast";
import { observer } from "mobx-react";
import { type ReactNode, useEffect, useState } from "react";
import ReactMarkdown, { type Components, defaultUrlTransform, type Options } from "react-markdown";
import remarkGfm from "remark-gfm";
import { useInject } from "#core/container/components/use-inject.ts";
import { computedInjectMaybeInjectionToken } from "#core/container/reactive/computed-inject-maybe.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { cssNames } from "#core/utilities/texts/css-names.ts";
import { BrowserLink } from "#ui/components/links/links.tsx";
import {
  markdownLinkProtocolComponentInjectionToken,
  markdownLinkProtocolFormatterInjectionToken,
} from "./contracts.ts";
import { readMarkdown } from "./read-markdown.ts";

const getScheme = (target: string) => /^([a-z][a-z\d+.-]*):/i.exec(target)?.[1]?.toLowerCase();

const MarkdownLink = observer(
  ({ href = "", children }: { readonly href?: string; readonly children?: ReactNode }) => {
    const injectMaybe = useInject(computedInjectMaybeInjectionToken);
    const scheme = getScheme(href) ?? "";
    const format = injectMaybe(markdownLinkProtocolFormatterInjectionToken.for(scheme)).get();
    const Link = injectMaybe(markdownLinkProtocolComponentInjectionToken.for(scheme)).get();

    if (Link) {
      return <Link href={format?.(href) ?? href}>{children}</Link>;
    }

    // This list is what keeps `javascript:` and other unknown schemes from becoming links, since
    // `urlTransform` below lets every href through. Relative targets have no scheme and come out
    // as their bare children, too.
    return ["http", "https"].includes(scheme) ? (
      <BrowserLink to={href} $tooltip={href} $style={{ display: "inline" }}>
        {children}
      </BrowserLink>
    ) : (
      children
    );
  },
);

const components: Components = {
  a: ({ href, children }) => <MarkdownLink {...(href && { href })}>{children}</MarkdownLink>,
};

/**
 * Callers can't pass plugins, as the worker reads with a fixed set of its own and a text would
 * otherwise read differently depending on its length.
 */
export type MarkdownProps = Omit<
  Options,
  "children" | "rehypePlugins" | "remarkPlugins" | "remarkRehypeOptions"
> & {
  readonly children: string;
  readonly className?: string | undefined;
  /** Shows what HTML in it shows. Nothing of that can do anything. */
  readonly withHtml?: boolean;
};

/** In letters. Up to it, any text is read in no time. */
const longestShortText = 2_000;

/** What a text says, nothing until that is known. One that can't be read stands for itself. */
const useLongText = (text: string, withHtml: boolean) => {
  // When the text changes, the former content stays until the new one is read.
  const [content, setContent] = useState<Root | string>();

  useEffect(() => {
    // An answer that comes after the text has changed or the component has gone is dropped.
    // Otherwise a late one could replace the content of a newer text.
    let isCurrent = true;
    void readMarkdown({ text, withHtml }).then((root) => {
      if (isCurrent) {
        setContent(root ?? text);
      }
    });

    return () => {
      isCurrent = false;
    };
  }, [text, withHtml]);

  return content;
};

const LongMarkdown = ({
  text,
  withHtml,
  ...options
}: Options & { readonly text: string; readonly withHtml: boolean }) => {
  const content = useLongText(text, withHtml);

  // A string is a text that couldn't be read. A tree is drawn through a plugin that ignores what
  // react-markdown parsed, which is nothing as no children are given, and returns this tree in its
  // place.
  return typeof content === "string" ? (
    <p className="unread">{content}</p>
  ) : (
    content && <ReactMarkdown {...options} rehypePlugins={[() => () => content]} />
  );
};

/** Shows a text that is written in Markdown. HTML in it stays text unless `withHtml` is set. */
export const Markdown = ({
  children,
  className,
  components: given,
  withHtml = false,
  ...further
}: MarkdownProps) => {
  // Later entries win: a caller's own `a` replaces the link component above, and a `urlTransform`
  // in `further` replaces this one.
  const options: Options = {
    // Links are looked at once they are drawn.
    urlTransform: (url, name) => (name === "href" ? url : defaultUrlTransform(url)),
    components: { ...components, ...given },
    ...further,
  };

  // A text of exactly 2,000 characters is still read during render. With HTML even a short one
  // goes to the worker, since raw HTML is parsed and sanitised there.
  return (
    <div className={cssNames("Markdown", className)}>
      {withHtml || children.length > longestShortText ? (
        <LongMarkdown text={children} withHtml={withHtml} {...options} />
      ) : (
        <ReactMarkdown remarkPlugins={[remarkGfm]} {...options}>
          {children}
        </ReactMarkdown>
      )}
    </div>
  );
};

export const markdownStylesheet = asStylesheet({
  id: "ui/components/markdown/markdown.css",
  css: `
.Markdown {
  line-height: 1.5;
  overflow-wrap: anywhere;
  user-select: text;

  > * + * { margin-top: 12px; }
  > .unread { white-space: pre-wrap; }
  :is(h1, h2, h3, h4, h5, h6) { color: var(--textColorAccent); font-weight: 600; }
  h1 { font-size: 20px; }
  h2 { font-size: 18px; }
  h3 { font-size: 16px; }
  :is(h4, h5, h6) { font-size: 14px; }
  :is(ul, ol) { padding-left: 24px; }
  ul { list-style: disc; }
  ol { list-style: decimal; }
  li + li { margin-top: 4px; }
  img { max-width: 100%; }
  hr { border-top: 1px solid var(--borderColor); }
  blockquote { padding-left: 12px; border-left: 3px solid var(--borderColor); }

  code { background: var(--grey70); color: var(--textColorAccent); }
  pre > code { display: block; padding: 12px; overflow: auto; white-space: pre; }

  table { border-collapse: collapse; }
  :is(th, td) { padding: 4px 8px; border: 1px solid var(--borderColor); text-align: left; }
  th { color: var(--textColorAccent); }
}
`,
});
