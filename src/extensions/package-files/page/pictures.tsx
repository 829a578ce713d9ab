/*
 * Loads the icons, banners and avatars of extensions and draws them. The components get a picture
 * through useImage, which asks the first registered loader, and that asks main through a shared
 * function. Pictures from the registry are cached here, while those of folders are read anew each
 * time. The components for directories only wrap a path as a source and leave the rest to the
 * others.
 */
import { LRUCache } from "lru-cache";
import { type ComponentProps, useEffect, useState } from "react";
import { getInjectableComponent2 } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { make, provide } from "#core/container/injectable.ts";
import { buildSettingInjectionToken } from "#core/platform/contracts.ts";
import {
  type ExtensionImageSource,
  loadExtensionImageInjectionToken,
  loadPersonAvatarInjectionToken,
} from "#extensions/installed/contracts.ts";
import { ExtensionIcon } from "#ui/components/icons/named-icons.tsx";
import { Div } from "#ui/elements/elements.ts";
import { readExtensionImageInjectable } from "../contracts.ts";
import {
  ExtensionDirectoryBanner,
  ExtensionDirectoryIcon,
  ExtensionSourceBanner,
  ExtensionSourceIcon,
} from "./contracts.ts";

/** In characters, of the icons and banners in the registry. */
const mostKept = 50_000_000;

export const loadExtensionImageInjectable = provide(loadExtensionImageInjectionToken, (di) => {
  const readImage = di.inject(readExtensionImageInjectable);
  // The picture is wrapped in an object because forceFetch throws when a fetch gives undefined. So
  // the answer that there is no picture can be kept too.
  const images = new LRUCache<
    string,
    { readonly image: string | undefined },
    Parameters<typeof readImage>
  >({
    maxSize: mostKept,
    // The cache demands a positive size, so a missing picture counts as one character.
    sizeCalculation: ({ image = " " }) => image.length,
    fetchMethod: async (_id, _stale, { context }) => ({ image: await readImage(...context) }),
  });

  return async (source, kind) => {
    // What lies on the disk may change.
    if ("directoryPath" in source) {
      return readImage(source, kind);
    }

    // Sources are objects, so their JSON serves as the key: two equal ones share an entry, and the
    // icon and the banner of one extension have separate entries.
    const id = JSON.stringify([source, kind]);

    return (await images.forceFetch(id, { context: [source, kind] })).image;
  };
});

/** A service may show people by the digests of their addresses. */
export const loadPersonAvatarInjectable = provide(loadPersonAvatarInjectionToken, (di) => {
  const service = di.inject(buildSettingInjectionToken, "OSTREL_AVATARS_ADDRESS");

  return async ({ email }) => {
    // Without a service or an email there is nothing to build an address from, and callers get
    // undefined.
    if (!service || !email) {
      return undefined;
    }

    // Spaces around the email and its upper case must not matter: " Ann@Host " and "ann@host" give
    // the same digest.
    const address = new TextEncoder().encode(email.trim().toLowerCase());
    const digest = new Uint8Array(await crypto.subtle.digest("SHA-256", address));

    // The 32 bytes of the digest become 64 hexadecimal digits.
    return `${service}/${digest.toHex()}`;
  };
});

/**
 * Gives undefined where no loader is registered, so users of it have to allow for that, as
 * useImage does with load?.
 */
export const maybeLoadExtensionImageInjectable = make(
  "dynamic-features-preferences-maybe-load-extension-image",
  (di) => di.injectMany(loadExtensionImageInjectionToken)[0],
);

export const maybeLoadPersonAvatarInjectable = make(
  "dynamic-features-preferences-maybe-load-person-avatar",
  (di) => di.injectMany(loadPersonAvatarInjectionToken)[0],
);

/**
 * Gives undefined until the picture is there, and also when there is none, so callers cannot tell
 * loading from absence.
 */
const useImage = (source: ExtensionImageSource | undefined, kind: "icon" | "banner") => {
  const load = useInject(maybeLoadExtensionImageInjectable);
  const [image, setImage] = useState<string>();
  // Callers may pass a new but equal object at each render. As a text it compares by value, so the
  // effect does not start again. For an undefined source the key is undefined too, and nothing is
  // loaded.
  const key = JSON.stringify(source);

  useEffect(() => {
    let isCurrent = true;
    // Takes the old picture away at once, or it would stand for the new source until that has
    // loaded.
    setImage(undefined);

    if (key) {
      void load?.(JSON.parse(key), kind).then((loaded) => isCurrent && setImage(loaded));
    }

    // If the source changes from A to B while A still loads, the late answer for A is dropped and
    // cannot replace the picture of B.
    return () => {
      isCurrent = false;
    };
  }, [load, key, kind]);

  return image;
};

/**
 * The usual sign also stands while the picture loads, in the same size, so the layout does not
 * jump.
 */
export const ExtensionSourceIconComponent = getInjectableComponent2({
  id: "extension-source-icon",
  injectionToken: ExtensionSourceIcon,
  Component: ({ source, $size, $faded = false }: ComponentProps<typeof ExtensionSourceIcon>) => {
    const image = useImage(source, "icon");

    return image ? (
      <Div $size={$size} $flexChild="fixed" $faded={$faded}>
        <img
          alt=""
          src={image}
          style={{ width: "100%", height: "100%", objectFit: "contain", display: "block" }}
        />
      </Div>
    ) : (
      <ExtensionIcon $size={$size} $faded={$faded} />
    );
  },
});

export const ExtensionSourceBannerComponent = getInjectableComponent2({
  id: "extension-source-banner",
  injectionToken: ExtensionSourceBanner,
  // Takes no room until a banner has loaded. The picture then fills the width and is cropped to
  // its shape.
  Component: ({ source }: ComponentProps<typeof ExtensionSourceBanner>) => {
    const image = useImage(source, "banner");

    return (
      image && (
        <img
          alt=""
          src={image}
          style={{
            width: "100%",
            aspectRatio: "2",
            objectFit: "cover",
            borderRadius: 4,
            display: "block",
          }}
        />
      )
    );
  },
});

export const ExtensionDirectoryIconComponent = getInjectableComponent2({
  id: "extension-directory-icon",
  injectionToken: ExtensionDirectoryIcon,
  // The source is a new object at each render, which is harmless because useImage compares it by
  // its JSON.
  Component: ({ directoryPath, $size }: ComponentProps<typeof ExtensionDirectoryIcon>) => (
    <ExtensionSourceIcon source={{ directoryPath }} $size={$size} />
  ),
});

export const ExtensionDirectoryBannerComponent = getInjectableComponent2({
  id: "extension-directory-banner",
  injectionToken: ExtensionDirectoryBanner,
  Component: ({ directoryPath }: ComponentProps<typeof ExtensionDirectoryBanner>) => (
    <ExtensionSourceBanner source={{ directoryPath }} />
  ),
});
