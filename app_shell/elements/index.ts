// Registers the elements that show pages of the web inside an application page.
import './browserview'
import './webview'
