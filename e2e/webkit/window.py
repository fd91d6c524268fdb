#!/usr/bin/python3
"""A phone-sized window of WebKit, which its driver starts: every browser on an iPhone is of this make."""
import os
import gi
gi.require_version('Gtk', '3.0')
gi.require_version('WebKit2', '4.1')
from gi.repository import Gtk, WebKit2

folder = os.environ['PHONE_FOLDER']
data = WebKit2.WebsiteDataManager(base_data_directory=folder, base_cache_directory=folder)
context = WebKit2.WebContext(website_data_manager=data)
context.set_automation_allowed(True)
scripts = WebKit2.UserContentManager()
# In the top frame, before the page's own.
scripts.add_script(WebKit2.UserScript(os.environ['PHONE_SCRIPT'], 0, 0, None, None))


def view(*_):
    window = Gtk.Window(default_width=390, default_height=844)
    made = WebKit2.WebView(web_context=context, user_content_manager=scripts, is_controlled_by_automation=True)
    window.add(made)
    window.show_all()
    return made


def started(_, session):
    info = WebKit2.ApplicationInfo()
    info.set_name('phone')
    session.set_application_info(info)
    session.connect('create-web-view', view)


context.connect('automation-started', started)
Gtk.main()
