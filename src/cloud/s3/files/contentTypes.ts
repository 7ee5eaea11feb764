const subtypes = {
  application: 'javascript json msword octet-stream ogg pdf x-shockwave-flash xml zip',
  audio: 'aac midi ogg webm x-wav',
  binary: 'octet-stream',
  font: 'collection otf ttf woff woff2',
  image: 'bmp gif jpeg jpg png svg+xml tiff webp x-icon',
  text: 'calendar css csv html plain rtf',
  video: 'h264 mpeg ogg quicktime webm mp4',
}

/** Suggestions; any other may be typed. */
export const contentTypes = Object.entries(subtypes).flatMap(([type, names]) =>
  names.split(' ').map((name) => `${type}/${name}`),
)
