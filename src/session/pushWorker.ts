/** A service worker: shows push messages while no page of the panel is open. */
import { initializeApp } from '@firebase/app'
import { getMessaging } from '@firebase/messaging/sw'

getMessaging(initializeApp(JSON.parse(new URLSearchParams(location.search).get('project')!)))
