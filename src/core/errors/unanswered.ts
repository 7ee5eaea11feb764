export { isUnanswered } from './lostReply'
