// The banners at the top of the picture.
export function SessionBanners() {
  return null;
}
