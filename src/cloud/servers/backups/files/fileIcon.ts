import type { BackupFile } from '@/service-definitions/vps.v1'

const extensionsByIcon = {
  fileArchive: '7z bz2 deb gz rar rpm tar tgz xz zip zst',
  fileAudio: 'flac m4a mp3 ogg wav',
  fileCode: 'c cpp css go h htm html java js json php pl py rb rs scss sh ts vue xml',
  fileDatabase: 'db dump sql sqlite',
  fileImage: 'avif bmp gif ico jpeg jpg png svg webp',
  fileKey: 'cer crt csr key pem pub',
  fileSettings: 'cfg cnf conf env htaccess ini service toml yaml yml',
  fileText: 'doc docx log md odt rtf txt',
  fileVideo: 'avi mkv mov mp4 webm',
  pdfAnother: 'pdf',
  xlsFile: 'csv ods xls xlsx',
}

const icons = new Map(
  Object.entries(extensionsByIcon).flatMap(([icon, list]) => list.split(' ').map((extension) => [extension, icon])),
)

export function fileIcon({ is_dir, is_link, ext = '' }: BackupFile) {
  if (is_dir) return 'folder-16-outlined'
  if (is_link) return 'link-16-outlined'
  return `${icons.get(ext.toLowerCase()) ?? 'document'}-16-outlined`
}
